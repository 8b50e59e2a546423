// Polylines with their widths, to be compared with another drawing's.
#pragma once

#include <numeric>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// Polylines[i] goes with Widths[i], and ComparablePointCount is the sum of the polylines' sizes.
// AddPolyline keeps the three in step; code that writes the public fields directly has to do the
// same.
struct ComparableDrawingData {
    std::vector<std::vector<Vec2>> Polylines;
    std::vector<float> Widths;  // one a polyline
    int ComparablePointCount = 0;

    void AddPolyline(const std::vector<Vec2>& points, float width) {
        if (points.size() < 2) return;
        Polylines.push_back(points);
        // A width of 0 or less becomes 0.001, so that it still counts in the average.
        Widths.push_back(std::max(width, 0.001f));
        ComparablePointCount += static_cast<int>(points.size());
    }
    std::vector<Vec2> BuildFlatPointList() const {
        std::vector<Vec2> all;
        for (const auto& polyline : Polylines) all.insert(all.end(), polyline.begin(), polyline.end());
        return all;
    }
    float AverageWidth() const {
        // Without widths the division below would be by zero.
        if (Widths.empty()) return 0.01f;
        return std::accumulate(Widths.begin(), Widths.end(), 0.0f) / static_cast<float>(Widths.size());
    }
    bool IsEmpty() const { return ComparablePointCount <= 0 || Polylines.empty(); }
    void Clear() { *this = {}; }
};

}  // namespace quenrel

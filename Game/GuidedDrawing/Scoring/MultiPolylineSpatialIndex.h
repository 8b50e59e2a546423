// Tells quickly whether a point is near any of many lines.
#pragma once

#include <span>

#include "Game/GuidedDrawing/Scoring/CellIndex.h"

namespace quenrel {

class MultiPolylineSpatialIndex {
public:
    // For questions about distances up to this threshold.
    explicit MultiPolylineSpatialIndex(float threshold)
        : _threshold(threshold), _segments(std::max(2 * threshold, 0.01f)) {}

    // A polyline of one point is a dot.
    void Add(std::span<const Vec2> polyline);
    bool IsPointCovered(Vec2 p) const;

private:
    struct Segment {
        Vec2 a, b;
    };
    float _threshold;
    CellIndex<Segment> _segments;
};

}  // namespace quenrel

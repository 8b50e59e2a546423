// Makes the few points of a recorded stroke into the many of a smooth line. Rows of fewer than two points come back as
// they are.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct GeometryUtils {
    // Strokes come from files and other players, and two points can lie as far apart as they like. No stroke is made
    // into more points than this: it keeps those it has instead.
    static constexpr size_t kMostPoints = 100'000;

    // Splits every stretch that is longer than `maxDist` into equal ones that aren't.
    static std::vector<Vec3> AdjustPoints(std::span<const Vec3> input, float maxDist, size_t mostPoints = kMostPoints);
    // A curve through the points, in `sub` pieces from one to the next. Inner points come twice.
    static std::vector<Vec3> InterpolateCatmull(std::span<const Vec3> pts, int sub);
    static Vec3 CatmullRom(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t);  // from p1 at 0 to p2 at 1
    // The smooth line of which only these points were kept, since all others lay close to the straight way between
    // them. Adds some where it bends; corners stay sharp, and straight lines straight.
    static std::vector<Vec3> RoundBends(std::span<const Vec3> pts);
    // Points that lie `step` apart along the line, but for its last one.
    static std::vector<Vec3> ResampleUniform(std::span<const Vec3> pts, float step);
    // Drops points that lie closer than this to the one kept before them. Both ends stay.
    static void FilterByMinDistance(std::vector<Vec3>& points, float minDist);
};

}  // namespace quenrel

/*
 * Turns an outline into triangles by filling it as it is, and splits it where it meets itself for
 * a second try when that fails.
 */
#include "Engine/Spline/Tessellator.h"

#include "Engine/Spline/FillSweep.h"
#include "Engine/Spline/GridOutline.h"

namespace quenrel {

Triangles Tessellate(std::span<const Vec3> outline) {
    thread_local std::vector<GridPoint> points;  // keeps its memory
    Triangles result;
    if (!ToGrid(outline, points)) return result;
    // Has to come before the split, which looks corners up here by number and appends the
    // crossings.
    result.vertices.assign(outline.begin(), outline.end());
    result.indices.reserve(outline.size() * 3);
    if (!FillByCorners(points, result.indices)) {
        result.indices.clear();
        SplitWhereItMeetsItself(points, result.vertices);
        FillByCorners(points, result.indices);
    }
    if (result.indices.empty()) return {};
    return result;
}

}  // namespace quenrel

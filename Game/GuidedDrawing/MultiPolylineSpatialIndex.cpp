/*
 * Answers whether a place lies within a threshold of polylines added before: each segment goes
 * into a cell grid, and only those the grid offers are measured exactly.
 */
#include "Game/GuidedDrawing/MultiPolylineSpatialIndex.h"

namespace quenrel {

Vec2 ClosestPointOnSegment(Vec2 p, Vec2 a, Vec2 b) {
    const Vec2 ab = b - a;
    const float length2 = ab.LengthSquared();
    // A stretch of nearly no length, such as a lone point stored as a segment, has no direction to
    // divide by.
    return length2 < 1e-8f ? a : a + ab * std::clamp(Dot(p - a, ab) / length2, 0.0f, 1.0f);
}

void MultiPolylineSpatialIndex::Add(std::span<const Vec2> polyline) {
    if (polyline.size() == 1) _segments.Add(polyline[0], polyline[0], polyline[0], {polyline[0], polyline[0]});
    for (size_t i = 1; i < polyline.size(); ++i) {
        const Vec2 a = polyline[i - 1], b = polyline[i];
        _segments.Add(a, b, b, {a, b});
    }
}

bool MultiPolylineSpatialIndex::IsPointCovered(Vec2 p) const {
    return _segments.Any(p, _threshold, [&](const Segment& segment) {
        return (p - ClosestPointOnSegment(p, segment.a, segment.b)).LengthSquared() <= _threshold * _threshold;
    });
}

}  // namespace quenrel

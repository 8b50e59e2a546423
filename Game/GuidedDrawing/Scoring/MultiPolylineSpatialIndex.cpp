/*
 * Cuts polylines into segments and calls a point covered when one of them is within the threshold,
 * the threshold itself included.
 */
#include "Game/GuidedDrawing/Scoring/MultiPolylineSpatialIndex.h"

namespace quenrel {

void MultiPolylineSpatialIndex::Add(std::span<const Vec2> polyline) {
    // The loop below makes no segment from a single point, so it becomes one of no length.
    if (polyline.size() == 1) _segments.Add(polyline[0], polyline[0], polyline[0], {polyline[0], polyline[0]});
    for (size_t i = 1; i < polyline.size(); ++i) {
        const Vec2 a = polyline[i - 1], b = polyline[i];
        _segments.Add(a, b, b, {a, b});
    }
}

bool MultiPolylineSpatialIndex::IsPointCovered(Vec2 p) const {
    return _segments.Any(p, _threshold, [&](const Segment& segment) {
        return SquaredDistanceToSegment(p, segment.a, segment.b) <= _threshold * _threshold;
    });
}

}  // namespace quenrel

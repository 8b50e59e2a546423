/*
 * Copies a stroke's points, without their depth, into one buffer whose capacity is kept from call
 * to call.
 */
#include "Game/GuidedDrawing/Scoring/StrokeSampler.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"

namespace quenrel {

std::span<const Vec2> StrokeSampler::GetLinePoints2D(const DrawnLine& line) {
    _points.clear();
    for (const Vec3 point : line.Points()) _points.push_back(point.XY());
    return _points;
}

}  // namespace quenrel

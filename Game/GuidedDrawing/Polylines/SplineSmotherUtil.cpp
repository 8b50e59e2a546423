/*
 * Builds a uniform Catmull-Rom curve in 2D: the end points are doubled, then each window of four
 * neighbours gives the curve between its middle two.
 */
#include "Game/GuidedDrawing/Polylines/SplineSmotherUtil.h"

namespace quenrel {

std::vector<Vec2> SplineSmotherUtil::GetCatmullRomPositions(std::span<const Vec2> controlPoints, int subdivisions) {
    std::vector<Vec2> points(controlPoints.begin(), controlPoints.end());
    if (points.size() > 1) {  // the curve reaches its ends
        points.insert(points.begin(), points.front());
        points.push_back(points.back());
    }
    std::vector<Vec2> smooth;
    // Three control points become five and make two windows, with 4 subdivisions 2 * 5 = 10
    // points. One point or none never fills a window, so the result is empty.
    for (size_t span = 0; span + 3 < points.size(); ++span) {
        const Vec2 p0 = points[span], p1 = points[span + 1], p2 = points[span + 2], p3 = points[span + 3];
        for (int i = 0; i <= subdivisions; ++i) {
            const float t = static_cast<float>(i) / static_cast<float>(subdivisions);
            smooth.push_back((p1 * 2 + (p2 - p0) * t + (p0 * 2 - p1 * 5 + p2 * 4 - p3) * (t * t) +
                              (p1 * 3 - p0 - p2 * 3 + p3) * (t * t * t)) *
                             0.5f);
        }
    }
    return smooth;
}

}  // namespace quenrel

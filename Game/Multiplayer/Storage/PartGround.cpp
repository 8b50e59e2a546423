#include "Game/Multiplayer/Storage/PartGround.h"

#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

namespace quenrel {

namespace {

constexpr Rect kPage = Rect::Between({-12, -7}, {12, 7});  // what a match shows at first, on a wide screen
constexpr float kFarthest = 50;                            // from one end of it to the other, and more
constexpr float kGrowth = 1.2f;
constexpr float kTolerance = 0.02f;  // of curves

bool IsInside(const std::vector<Vec2>& corners, Vec2 place) {
    bool isInside = false;
    for (size_t i = 0, last = corners.size() - 1; i < corners.size(); last = i++) {
        const Vec2 a = corners[last], b = corners[i];
        if ((a.y > place.y) == (b.y > place.y)) continue;
        if (place.x < a.x + (b.x - a.x) * (place.y - a.y) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}

}  // namespace

bool PartGround::MayDrawAt(Vec2 place, float room) const {
    if (!kPage.Contains(place)) return false;
    for (float reach = room; reach < kFarthest; reach *= kGrowth) {
        if (_own.Has(place, reach)) return true;
        if (_others.Has(place, reach)) return false;
    }
    return false;
}

void PartGround::Area::Add(const DrawingTemplate& part) {
    for (const DrawingTemplate::Step& step : part.Steps()) {
        for (const Spline& spline : step.splines) {
            std::vector<Vec2> corners;
            Bounds bounds;
            for (const Vec3 point : spline.Flatten(kTolerance)) {
                const Vec2 corner = point.XY(), previous = corners.empty() ? corner : corners.back();
                _edges.Add(previous, corner, corner, {previous, corner});
                corners.push_back(corner);
                bounds.Add(point);
            }
            if (!spline.IsClosed()) continue;
            _shapes.push_back({Rect::Between(bounds.min.XY(), bounds.max.XY()), std::move(corners)});
        }
    }
}

bool PartGround::Area::Has(Vec2 place, float reach) const {
    const auto isNear = [&](const Edge& edge) {
        return SquaredDistanceToSegment(place, edge.from, edge.to) <= reach * reach;
    };
    return _edges.Any(place, reach, isNear) || std::ranges::any_of(_shapes, [&](const Shape& shape) {
               return shape.box.Contains(place) && IsInside(shape.corners, place);
           });
}

}  // namespace quenrel

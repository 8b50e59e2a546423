#include "Game/Tools/Replay/InkMap.h"

namespace quenrel {

namespace {

constexpr float kCell = 0.25f;

int CellAt(float place) { return static_cast<int>(std::floor(place / kCell)); }

}  // namespace

void InkMap::Add(const LinePlaybackInfo& stroke) {
    VisitCells(stroke, [this](Cell cell) { return _cells.insert(cell), false; });
}

bool InkMap::IsTouchedBy(const LinePlaybackInfo& stroke) const {
    return VisitCells(stroke, [this](Cell cell) { return _cells.contains(cell); });
}

bool InkMap::VisitCells(const LinePlaybackInfo& stroke, const std::function<bool(Cell)>& visit) {
    const float reach = stroke.Data.LineWidth / 2;
    const auto visitAround = [&](Vec3 point) {
        for (int x = CellAt(point.x - reach); x <= CellAt(point.x + reach); ++x) {
            for (int y = CellAt(point.y - reach); y <= CellAt(point.y + reach); ++y) {
                if (visit({x, y})) return true;
            }
        }
        return false;
    };
    Vec3 previous = stroke.Points.front();
    for (const Vec3 point : stroke.Points) {
        const float pieces = std::max(std::ceil(Distance(previous, point) / kCell), 1.0f);
        for (float i = 1; i <= pieces; ++i) {
            if (visitAround(Lerp(previous, point, i / pieces))) return true;
        }
        previous = point;
    }
    return false;
}

}  // namespace quenrel

#pragma once

#include <functional>
#include <set>

#include "Game/Multiplayer/Timeline/ReplaySchedule.h"

namespace quenrel {

// Where strokes lie on the page, to a quarter of a unit.
class InkMap {
public:
    void Add(const LinePlaybackInfo& stroke);
    bool IsTouchedBy(const LinePlaybackInfo& stroke) const;

private:
    using Cell = std::pair<int, int>;
    // Until `visit` says yes.
    static bool VisitCells(const LinePlaybackInfo& stroke, const std::function<bool(Cell)>& visit);

    std::set<Cell> _cells;
};

}  // namespace quenrel

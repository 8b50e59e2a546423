/*
 * Replays a recorded stroke by handing a line its new points and rebuilding it only as often as
 * the device can bear. GrowTo adds the points and asks the throttle, which lets ribbons through
 * each time and holds stamps back until enough points or time have gathered.
 */
#include "Game/DrawScripts/Strokes/GrowingLine.h"

#include "Engine/Base/Time.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

struct StampBudget {
    int minPointDelta;
    double rebuildIntervalSec;
};

StampBudget BudgetOfDevice() {
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return {10, 0.075};
        case PerformanceLevel::Medium:
            return {7, 0.055};
        case PerformanceLevel::High:
            return {5, 0.04};
        default:
            return {4, 0.033};
    }
}

}  // namespace

bool RebuildThrottle::ShouldRebuildReplayLineNow(int drawn, int total) {
    if (_cost == Cost::Ribbon || drawn >= total) return true;
    const StampBudget budget = BudgetOfDevice();
    const bool isHeavy = _cost == Cost::HeavyStamps;
    const double now = Time::RealNow();
    // Either limit is enough for a rebuild. Heavy stamps at the High level wait for 5 + 3 = 8 new
    // points or 0.04 * 1.25 = 0.05 seconds, whichever comes first.
    if (drawn - _lastDrawn < budget.minPointDelta + (isHeavy ? 3 : 0) && now < _nextTime) return false;
    _lastDrawn = drawn;
    _nextTime = now + budget.rebuildIntervalSec * (isHeavy ? 1.25 : 1);
    return true;
}

GrowingLine::GrowingLine(IReplayLineRenderer& line, std::span<const Vec3> points, RebuildThrottle::Cost cost)
    : _line(line), _points(points), _throttle(cost) {
    // Built whole once, unseen, it has all the memory that it will need on its way.
    line.SetPositions(points);
    line.RebuildIfNeeded();
    line.Clear();
    line.BeginBatch();
}

// The count must not exceed the number of recorded points, as it indexes them unchecked.
bool GrowingLine::GrowTo(int count) {
    if (count <= _drawn) return false;
    _line.SetPositionCount(count);
    for (; _drawn < count; ++_drawn) _line.SetPosition(_drawn, _points[static_cast<size_t>(_drawn)]);
    if (_throttle.ShouldRebuildReplayLineNow(_drawn, static_cast<int>(_points.size()))) _line.RebuildIfNeeded();
    return true;
}

}  // namespace quenrel

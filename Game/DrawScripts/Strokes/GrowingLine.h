// A recorded stroke while it appears, point by point. Only the new points cost anything.
//
//   GrowingLine growing(line, points, RebuildThrottle::Cost::Ribbon);
//   growing.GrowTo(count);  // frame after frame
//
// When this goes, the line is left as far as it got, and as good as it gets.
#pragma once

#include <span>

#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"

namespace quenrel {

// Stamps take their time, so they wait for a few new points or a moment; longer on a weak device.
class RebuildThrottle {
public:
    enum class Cost { Ribbon, Stamps, HeavyStamps };
    explicit RebuildThrottle(Cost cost) : _cost(cost) {}
    // With `drawn` of the line's `total` points there. A yes counts as a rebuild.
    bool ShouldRebuildReplayLineNow(int drawn, int total);

private:
    Cost _cost;
    int _lastDrawn = 0;
    double _nextTime = 0;
};

class GrowingLine {
public:
    // The line is empty; it and the points outlast this.
    GrowingLine(IReplayLineRenderer& line, std::span<const Vec3> points, RebuildThrottle::Cost cost);
    ~GrowingLine() { _line.EndBatch(); }
    GrowingLine(const GrowingLine&) = delete;

    bool GrowTo(int count);  // false when it has so many already
    void Complete() { _line.SetPositions(_points); }
    int Drawn() const { return _drawn; }

private:
    IReplayLineRenderer& _line;
    std::span<const Vec3> _points;
    RebuildThrottle _throttle;
    int _drawn = 0;
};

}  // namespace quenrel

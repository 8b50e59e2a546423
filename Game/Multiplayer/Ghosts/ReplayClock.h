// What time it is in a replay, in seconds since it began. It passes as real time does, but when a replay was held up
// for longer than by slow frames, it goes on from there. Whoever looks at a recording closely sets the clock by hand.
#pragma once

#include <algorithm>
#include <optional>

#include "Engine/Base/Time.h"

namespace quenrel {

class ReplayClock {
public:
    void Start() { _start = Time::RealNow(); }
    void SetByHand(double seconds) { _byHand = seconds; }

    double Now() const { return _byHand ? *_byHand : Time::RealNow() - _start; }
    // For what was due at that time, and happens now.
    void CatchUp(double due) { _start = std::max(_start, Time::RealNow() - due - kMostToMakeUpFor); }

private:
    static constexpr double kMostToMakeUpFor = 0.1;

    double _start = 0;
    std::optional<double> _byHand;
};

}  // namespace quenrel

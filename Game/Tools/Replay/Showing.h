// What a moderator is shown of one recording before it may be approved: all that a child could see of it. It looks
// different on the empty page that a match begins with and among the other parts, on weak devices, and from near. So it
// is played several times, but each time only what the times before haven't shown; the rest goes by as a wait does.
#pragma once

#include "Game/Multiplayer/Timeline/PreparedReplay.h"
#include "Game/Tools/Replay/InkMap.h"

namespace quenrel {

// Once through the recording.
struct Showing {
    std::shared_ptr<const PreparedReplay> Replay;
    PerformanceLevel Level = PerformanceLevel::High;
    bool IsAmongOthers = false;
    Rect View;  // in world units

    // A stretch of the ghost's clock, and how many seconds it takes here. The last one has no length there: the part is
    // finished, and alive.
    struct Stretch {
        double From, To, Seconds;
    };
    std::vector<Stretch> Stretches;

    double Seconds() const;
    double GhostTimeAt(double seconds) const;
};

// `speed` is how much faster than in a match. None for a recording without strokes.
std::vector<Showing> PlanShowings(const RemoteDrawingData& record, const InkMap& others, double speed);

}  // namespace quenrel

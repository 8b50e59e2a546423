// The timing of a record that doesn't say when its strokes were drawn, only how long the whole took.
#pragma once

#include "Engine/Base/SeededRandom.h"
#include "Game/Multiplayer/Timeline/ReplaySchedule.h"

namespace quenrel {

struct LegacyRemoteDrawingTiming {
    static constexpr float StartPauseSec = 1.5f;  // before the first stroke; it counts into the whole
    static constexpr float MinLinePauseSec = 0.2f, MaxLinePauseSec = 2.5f;
    static constexpr float MinStepPauseSec = 1, MaxStepPauseSec = 5;

    // Makes up the pauses, and where no stroke knows its duration adjusts the speeds too, to come near the total.
    // Without a generator every draw is the middle of its range.
    static void Normalize(ReplaySchedule& schedule, int drawingDurationSeconds, SeededRandom* rng);
};

}  // namespace quenrel

// The timing of a record that says when each stroke began and ended: as it was drawn, give or take the ghost's habits.
#pragma once

#include "Game/Multiplayer/Timeline/GhostPersonality.h"
#include "Game/Multiplayer/Timeline/ReplaySchedule.h"

namespace quenrel {

// Puts each step's strokes in the order they were drawn, and sets their speeds and all pauses, with one draw for each
// pause. Gives the second at which the last stroke ended. The schedule has strokes, and no pauses yet.
float NormalizeTimelineHumanized(ReplaySchedule& schedule, const GhostPersonality& personality, SeededRandom& rng);

}  // namespace quenrel

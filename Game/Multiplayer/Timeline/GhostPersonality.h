// The habits of one ghost's hand, so that two ghosts of the same record don't move alike.
#pragma once

#include "Engine/Base/SeededRandom.h"

namespace quenrel {

// Takes the generator's next draw.
inline float DrawBetween(SeededRandom& rng, float from, float to) {
    return from + (to - from) * static_cast<float>(rng.NextDouble());
}

struct GhostPersonality {
    float StrokeSpeedMultiplier = 1;
    float PauseMultiplier = 1;
    float TurnSlowdownMultiplier = 1;
    float MicroPauseChance = 0.2f;  // of a hesitation inside a long stroke
    float MarkerScalePulse = 1.06f;
    float MarkerRotationSmooth = 14;
    float MarkerFollowLerp = 0.9f;
    float ProgressWaveA = 0.016f;
    float ProgressWaveB = 0.009f;
};

// One draw for each habit, in their order.
GhostPersonality InitPersonality(SeededRandom& rng);

}  // namespace quenrel

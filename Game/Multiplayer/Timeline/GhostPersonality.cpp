#include "Game/Multiplayer/Timeline/GhostPersonality.h"

namespace quenrel {

GhostPersonality InitPersonality(SeededRandom& rng) {
    return {.StrokeSpeedMultiplier = DrawBetween(rng, 0.92f, 1.14f),
            .PauseMultiplier = DrawBetween(rng, 0.88f, 1.18f),
            .TurnSlowdownMultiplier = DrawBetween(rng, 0.95f, 1.3f),
            .MicroPauseChance = DrawBetween(rng, 0.12f, 0.38f),
            .MarkerScalePulse = DrawBetween(rng, 1.03f, 1.09f),
            .MarkerRotationSmooth = DrawBetween(rng, 10, 18),
            .MarkerFollowLerp = DrawBetween(rng, 0.82f, 0.94f),
            .ProgressWaveA = DrawBetween(rng, 0.01f, 0.022f),
            .ProgressWaveB = DrawBetween(rng, 0.006f, 0.014f)};
}

}  // namespace quenrel

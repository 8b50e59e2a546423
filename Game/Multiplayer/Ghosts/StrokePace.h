// How far a ghost's stroke has come at each moment. It sets off gently, sways a little, slows down in turns, and a long
// one may hesitate on the way.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"
#include "Game/Multiplayer/Timeline/GhostPersonality.h"

namespace quenrel {

class StrokePace {
public:
    // Takes its draws from the replay's generator, unless it is instant.
    StrokePace(std::span<const Vec3> points, float secPerPoint, const GhostPersonality& hand, SeededRandom& rng);

    bool IsInstant() const { return _duration == 0; }  // a dot has no way to go
    float Duration() const { return _duration; }       // seconds
    int PointsAt(float t) const;                       // how many are there, at this share of the duration

private:
    float EvaluateStrokeProgress(float t) const;

    std::vector<float> _weightedDistances;  // to each point; a turn makes the way longer
    float _duration = 0;
    float _waveA, _waveB;
    float _hesitationCenter = 0, _hesitationWidth = 1, _hesitationStrength = 0;
};

}  // namespace quenrel

#include "Game/Multiplayer/Ghosts/StrokePace.h"

namespace quenrel {

namespace {

constexpr float kShortestSec = 0.05f, kLongestSec = 8;
constexpr size_t kFewestPointsToHesitate = 24;
constexpr float kGentlestTurn = 8, kSharpestTurn = 105;  // degrees

// For the way that leads to this point.
float GetTurnSlowdownFactor(std::span<const Vec3> points, size_t i, float multiplier) {
    if (i < 2) return 1;
    const Vec3 before = points[i - 1] - points[i - 2], after = points[i] - points[i - 1];
    if (before.LengthSquared() < 1e-6f || after.LengthSquared() < 1e-6f) return 1;
    const float degrees = std::atan2(Cross(before, after).Length(), Dot(before, after)) * kRadToDeg;
    return 1 + 0.55f * multiplier * Clamp01((degrees - kGentlestTurn) / (kSharpestTurn - kGentlestTurn));
}

std::vector<float> BuildWeightedDistances(std::span<const Vec3> points, float turnSlowdown) {
    std::vector<float> distances(points.size());
    for (size_t i = 1; i < points.size(); ++i) {
        const float way = std::max(Distance(points[i - 1], points[i]), 1e-5f);
        distances[i] = distances[i - 1] + GetTurnSlowdownFactor(points, i, turnSlowdown) * way;
    }
    return distances;
}

}  // namespace

StrokePace::StrokePace(std::span<const Vec3> points, float secPerPoint, const GhostPersonality& hand, SeededRandom& rng)
    : _weightedDistances(BuildWeightedDistances(points, hand.TurnSlowdownMultiplier)),
      _waveA(hand.ProgressWaveA),
      _waveB(hand.ProgressWaveB) {
    if (points.empty() || !std::isfinite(_weightedDistances.back()) || _weightedDistances.back() <= 1e-4f) return;
    _duration = std::clamp(secPerPoint * static_cast<float>(points.size()), kShortestSec, kLongestSec);

    // The order of these draws is part of what makes a replay the same each time.
    const bool mayHesitate = points.size() >= kFewestPointsToHesitate;
    if (mayHesitate) _hesitationCenter = DrawBetween(rng, 0.28f, 0.72f);
    _hesitationWidth = DrawBetween(rng, 0.07f, 0.14f);
    if (mayHesitate && rng.NextDouble() <= hand.MicroPauseChance) _hesitationStrength = DrawBetween(rng, 0.04f, 0.11f);
}

float StrokePace::EvaluateStrokeProgress(float t) const {
    const float sway = std::sin(2 * kPi * t) * _waveA - std::sin(4 * kPi * t + 0.8f) * _waveB;
    const float away = (t - _hesitationCenter) / _hesitationWidth;
    const float hesitation = (1 - t) * t * Clamp01(1 - away * away) * _hesitationStrength;
    return Clamp01(SmoothStep(t) + sway - hesitation);
}

int StrokePace::PointsAt(float t) const {
    const float way = EvaluateStrokeProgress(Clamp01(t)) * _weightedDistances.back();
    return static_cast<int>(std::ranges::lower_bound(_weightedDistances, way) - _weightedDistances.begin()) + 1;
}

}  // namespace quenrel

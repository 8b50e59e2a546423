/*
 * Makes the points of a stroke tremble along their normals, driven by noise over time. Rebinding
 * captures the drawn shape and gives each point a random seed and zero velocity. An update then
 * samples the noise, averages it with the neighbours', lets each point chase its displaced place
 * and shows the result.
 */
#include "Game/DrawScripts/Effects/MeshWobbleAnimator.h"

#include "Engine/Base/Noise.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

constexpr float kAmplitude = 0.25f;
constexpr float kFrequency = 1.6f;
constexpr float kNoiseAlongLine = 6.6f;
constexpr float kInterval = 0.016f;
constexpr float kPointSmoothTime = 0.05f;
constexpr size_t kReach = 2;  // neighbours on each side that a point's noise is averaged with
constexpr int kSubdivisions = 2;
constexpr size_t kMaxSamples = 2500;

// Comes to rest at the target without swinging past it.
void Approach(Vec3& current, Vec3& velocity, Vec3 target, float delta) {
    // A critically damped spring: decay approximates exp(-x), which stays stable for long steps
    // too.
    const float omega = 2 / kPointSmoothTime, x = omega * delta;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
    const Vec3 change = current - target;
    const Vec3 pull = (velocity + change * omega) * delta;
    velocity = (velocity - pull * omega) * decay;
    const Vec3 next = target + (change + pull) * decay;
    // The way to the target and the way beyond it point the same way only after an overshoot; then
    // the point snaps to the target and stops.
    const bool isPast = Dot(target - current, next - target) > 0;
    current = isPast ? target : next;
    if (isPast) velocity = {};
}

}  // namespace

void MeshWobbleAnimator::RebindFromRenderer() {
    _line = GetNode().Get<LineMeshRenderer>();
    _ready = _line && _shape.Capture(*_line);
    _seeds.resize(_shape.Size());
    // Far-apart seeds make even neighbouring points move independently; the averaging in OnUpdate
    // ties them together again.
    for (float& seed : _seeds) seed = Random::Range(0.0f, 1000.0f);
    _velocities.assign(_shape.Size(), {});
    _sinceShown = 0;
}

void MeshWobbleAnimator::OnUpdate() {
    if (!_ready || !_line || Time::Delta() <= 0) return;
    _sinceShown += Time::Delta();
    if (_sinceShown < kInterval) return;
    const float elapsed = std::exchange(_sinceShown, 0);

    const size_t size = _shape.Size();
    _noise.resize(size);
    for (size_t i = 0; i < size; ++i) {
        _noise[i] = NoiseOverTime(_shape.shares[i] * kNoiseAlongLine + _seeds[i], Time::Now() * kFrequency) * 2 - 1;
    }
    // The copy matters for the two end points, which the loop skips and which keep their raw
    // noise.
    _smoothed = _noise;
    for (size_t i = 1; i + 1 < size; ++i) {
        // The window is cut off at the ends: point 1 of 10 averages points 0 to 3, so the sum is
        // divided by 4, not 5.
        const size_t first = i > kReach ? i - kReach : 0, last = std::min(i + kReach, size - 1);
        float sum = 0;
        for (size_t j = first; j <= last; ++j) sum += _noise[j];
        _smoothed[i] = sum / static_cast<float>(last - first + 1);
    }
    for (size_t i = 0; i < size; ++i) {
        const Vec3 target = _shape.base[i] + _shape.normals[i] * (_smoothed[i] * kAmplitude);
        Approach(_shape.current[i], _velocities[i], target, elapsed);
    }
    _shape.Show(*_line, kSubdivisions, kMaxSamples);
}

}  // namespace quenrel

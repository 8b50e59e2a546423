/*
 * Sways a stroke around the shape it was drawn in with two sines that run along its length.
 * RebindFromRenderer captures that shape; OnUpdate then advances the phases every frame, but moves
 * the points and rebuilds the line only about every 33 ms. Offsets start from the captured base,
 * so they don't add up.
 */
#include "Game/DrawScripts/Effects/MeshWaveAnimator.h"

#include <numbers>

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {

constexpr float kAmplitude = 0.15f;
constexpr float kRoomForWave = 2;  // on a shorter stroke it is flatter, or a tap would become a hook
constexpr float kWavesAlongLine = 0.9f;
constexpr float kWavesPerSecond = 0.25f;
constexpr float kPhaseFollowSpeed = 3;
constexpr float kFollowSpeed = 10;
constexpr float kInterval = 0.033f;
constexpr int kSubdivisions = 3;
constexpr size_t kMaxSamples = 1600;

// Wraps to -pi .. pi while still in double; as a float, a phase that has grown large would advance
// in visible jerks.
float AngleOf(double phase) { return static_cast<float>(std::remainder(phase, 2 * std::numbers::pi)); }

}  // namespace

void MeshWaveAnimator::RebindFromRenderer() {
    _line = GetNode().Get<LineMeshRenderer>();
    _ready = _line && _shape.Capture(*_line);
}

void MeshWaveAnimator::OnUpdate() {
    const float delta = Time::Delta();
    if (!_ready || !_line || delta <= 0) return;
    _phase += delta * kWavesPerSecond * 2 * kPi;
    _phaseSmoothed += (_phase - _phaseSmoothed) * Clamp01(1 - std::exp(-kPhaseFollowSpeed * delta));
    _sinceShown += delta;
    if (_sinceShown < kInterval) return;

    const float follow = 1 - std::exp(-kFollowSpeed * std::exchange(_sinceShown, 0));
    // A stroke of length 1 gets 0.15 * 0.5 = 0.075, and from length 2 on the full 0.15.
    const float amplitude = kAmplitude * std::min(_shape.length / kRoomForWave, 1.0f);
    // The 0.85 goes in before the wrap, or the ripple would jump whenever the wave's angle wraps.
    const float wave = AngleOf(_phaseSmoothed), ripple = AngleOf(0.85 * _phaseSmoothed);
    for (size_t i = 0; i < _shape.Size(); ++i) {
        const float g = kWavesAlongLine * 2 * kPi * _shape.shares[i];
        // Dividing by 1.18, the sum of both weights, keeps the offset within the amplitude.
        const float offset = (std::sin(wave + g) + 0.18f * std::sin(ripple + 1.7f * g + 1.3f)) / 1.18f * amplitude;
        const Vec3 target = _shape.base[i] + _shape.normals[i] * offset;
        _shape.current[i] += (target - _shape.current[i]) * follow;
    }
    _shape.Show(*_line, kSubdivisions, kMaxSamples);
}

}  // namespace quenrel

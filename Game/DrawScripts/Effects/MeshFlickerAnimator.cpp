/*
 * Lights and dims a stroke by scaling the colours it had when the component was created. Each
 * update first decides whether to switch, at times drawn at random, then applies a slight shimmer
 * on top. All instances share one count of those that are dark, which has to change along with the
 * on state, or the limit would drift.
 */
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"

#include "Engine/Base/Noise.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Effects/StrokeTint.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"

namespace quenrel {

namespace {

// Seconds: a fixed part and a range, mostly near its start.
struct Period {
    float min, from, to, bias;
    // With 0.5 drawn, the lit period is 0.9 + 1.4 + 2.2 * 0.5^2.7, about 2.64 seconds; it ranges
    // from 2.3 to 4.5.
    float Pick() const { return min + Lerp(from, to, std::pow(Random::Value(), bias)); }
};
constexpr Period kOn{0.9f, 1.4f, 3.6f, 2.7f};
constexpr Period kOff{0.08f, 0.05f, 0.12f, 1.2f};
constexpr float kOffStrength = 0.06f;
constexpr float kShimmer = 0.1f, kShimmerSpeed = 15;
constexpr int kMostOff = 2;
constexpr std::string_view kEmission = "_EmissionColor";

int gOffNow = 0;

}  // namespace

// The colours are read once: from here on the renderer has whatever the flicker left in it.
void MeshFlickerAnimator::OnCreated() {
    _seed = Random::Value() * 1000;
    const auto* stroke = GetNode().Get<MeshStroke>();
    _renderer = stroke ? stroke->Renderer() : nullptr;
    if (!_renderer) return;
    const Material* material = _renderer->Materials().empty() ? nullptr : _renderer->Materials().front().get();
    _tint = TintProperty(material);
    _originalColor = TintOf(*_renderer, _tint);
    const auto shine = _renderer->Properties().GetColor(kEmission);
    _originalEmission = shine ? *shine : kClear;
}

void MeshFlickerAnimator::OnEnabled() {
    if (!_renderer) return;
    _nextSwitch = Time::Now() + kOn.Pick();
    Apply(true);
}

void MeshFlickerAnimator::OnDisabled() {
    // A stroke that goes while dark gives its place back.
    if (!_isOn) --gOffNow;
    _isOn = true;
}

void MeshFlickerAnimator::Switch(bool on) {
    _isOn = on;
    gOffNow += on ? -1 : 1;
    _nextSwitch = Time::Now() + (on ? kOn : kOff).Pick();
}

void MeshFlickerAnimator::OnUpdate() {
    if (!_renderer) return;
    if (Time::Now() >= _nextSwitch) {
        if (_isOn && gOffNow >= kMostOff) {
            // Enough are dark already, so it stays lit and tries again in 0.55 to 0.95 seconds.
            _nextSwitch = Time::Now() + 0.35f + Random::Range(0.2f, 0.6f);
        } else {
            Switch(!_isOn);
        }
    }
    Apply(false);
}

void MeshFlickerAnimator::LightUp() {
    if (!_renderer) return;
    // Goes round the switch, so count and timing stay as they are; the next update dims a dark
    // stroke again.
    const bool wasOn = std::exchange(_isOn, true);
    Apply(true);
    _isOn = wasOn;
}

void MeshFlickerAnimator::Apply(bool force) {
    const float noise = NoiseOverTime(_seed, Time::Now() * kShimmerSpeed);
    // Noise of 0.75 gives 1.05 when lit and 0.063 when dark.
    const float factor = (_isOn ? 1 : kOffStrength) * (1 + kShimmer * (2 * noise - 1));
    if (!force && std::abs(factor - _lastFactor) <= 1e-4f) return;
    _lastFactor = factor;
    if (_tint.empty()) return _renderer->SetVisible(_isOn);
    PropertyBlock properties = _renderer->Properties();
    properties.SetColor(_tint, (_originalColor * factor).WithAlpha(_originalColor.a));
    if (_originalEmission != kClear) properties.SetColor(kEmission, _originalEmission * factor);
    _renderer->SetProperties(std::move(properties));
}

}  // namespace quenrel

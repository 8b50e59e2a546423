/*
 * Turns the camera's zoom and the pointer's movement into two lengths: how far the pointer must go
 * before a new point counts, and the step at which the stroke is sampled. Looking through a camera
 * sets both from the zoom, and so does each later change of zoom. Beginning a stroke clears the
 * measured speed, and each followed point then pulls the step a little towards what bend and speed
 * ask for. The minimum distance is worked out from the current step, so it follows along.
 */
#include "Game/DrawScripts/Drawers/StrokePacing.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

constexpr float kBaseOrtho = 5;  // the view's size at which the base step holds
constexpr float kMinCtrlPx = 1.2f;
constexpr float kMinStepPx = 2.5f;
constexpr float kQuantPx = 0.5f;
constexpr float kSmallestStep = 0.0025f;
constexpr float kStepLerp = 0.05f;
constexpr float kDesiredUpLimit = 1.25f, kDesiredDownLimit = 0.85f;
constexpr double kFineStart = 0.08;        // seconds in which the start of a stroke is caught more finely
constexpr double kSpeedSeconds = 0.015;    // over which speed is measured: many points may come in one frame
constexpr float kSlow = 150, kFast = 800;  // world units a second

}  // namespace

// When the scene ends, the camera may go before the stroke that has yet to be finished.
float StrokePacing::Pixel() const { return _camera ? _camera->WorldUnitsPerPixel() : _targetStep / kMinStepPx; }

float StrokePacing::Quantized(float length) const {
    // With a pixel of 0.01 units the unit is 0.005, so 0.0512 becomes 10 units, 0.05. The lower
    // bound keeps the unit above zero for the division.
    const float unit = std::max(kQuantPx * Pixel(), 1e-6f);
    return static_cast<float>(RoundHalfEven(length / unit)) * unit;
}

void StrokePacing::LookThrough(Camera& camera) {
    // The old controller must let go first, or it would go on calling this object.
    LeaveCamera();
    _camera = camera;
    if (auto* controller = camera.GetNode().Get<CameraController>()) {
        controller->OnZoomChanged.Subscribe(this, [this](float) { FollowZoom(); });
    }
    FollowZoom();
}

void StrokePacing::LeaveCamera() {
    auto* controller = _camera ? _camera->GetNode().Get<CameraController>() : nullptr;
    if (controller) controller->OnZoomChanged.UnsubscribeAll(this);
}

void StrokePacing::FollowZoom() {
    _zoom = _camera->orthographicSize / kBaseOrtho;
    _minDistance = std::max(_zoom * 0.015f, 0.01f);
    const float step =
        std::max({_zoom * _baseStep * DevicePerformanceManager::StepMultiplier(), Pixel() * kMinStepPx, kSmallestStep});
    _targetStep = Quantized(_targetStep + (step - _targetStep) * 0.5f);
    // Zero means no wish yet: the next point's wish is then taken whole instead of being
    // approached from the old zoom.
    _desiredStep = 0;
}

void StrokePacing::BeginStroke(Vec2 pointer) {
    _strokeStart = Time::Now();
    _lastPointer = pointer;
    _lastTime = Time::UnscaledNow();
    _way = 0;
    _speed01 = 0;
    _desiredStep = 0;
}

float StrokePacing::MinDistance() const {
    const float base = Time::Now() - _strokeStart < kFineStart ? _minDistance * 0.5f : _minDistance;
    return std::max({base, Pixel() * kMinCtrlPx, _targetStep * 0.35f});
}

bool StrokePacing::IsFarEnough(Vec2 pointer, Vec2 lastPoint, float bend) const {
    return Distance(pointer, lastPoint) >= MinDistance() * (1 - 0.35f * bend);
}

void StrokePacing::Follow(Vec2 point, float bend) {
    const double now = Time::UnscaledNow();
    _way += Distance(point, std::exchange(_lastPointer, point));
    // Way is gathered until enough time has passed, so points with the same time don't cause a
    // division by zero.
    if (now - _lastTime >= kSpeedSeconds) {
        const float speed = std::exchange(_way, 0) / static_cast<float>(now - std::exchange(_lastTime, now));
        _speed01 = Clamp01((speed - kSlow) / (kFast - kSlow));
    }

    const float wish = (1 - 0.45f * bend) * _zoom * _baseStep * std::clamp(1.25f - 0.3f * _speed01, 0.9f, 1.6f);
    const float desired = std::max({wish, Pixel() * kMinStepPx, kSmallestStep});
    if (_desiredStep <= 0) _desiredStep = desired;
    // One point moves the wish by at most 35% of this range: up by 8.75% or down by 5.25%.
    const float reachable = std::clamp(desired, _desiredStep * kDesiredDownLimit, _desiredStep * kDesiredUpLimit);
    _desiredStep += (reachable - _desiredStep) * 0.35f;
    _targetStep = Quantized(_targetStep + (_desiredStep - _targetStep) * kStepLerp);
}

float StrokePacing::Bend(std::span<const Vec2> points) {
    if (points.size() < 3) return 0;
    const auto last = points.last(3);
    const Vec2 in = last[1] - last[0], out = last[2] - last[1];
    // A repeated point has no direction, so it counts as straight.
    if (in.Length() <= 1e-5f || out.Length() <= 1e-5f) return 0;
    return Clamp01((1 - std::clamp(Dot(in.Normalized(), out.Normalized()), -1.0f, 1.0f)) * 0.75f);
}

}  // namespace quenrel

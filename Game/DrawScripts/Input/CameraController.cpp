/*
 * Turns gestures from the input router and middle-button drags into moves, zooms and turns of an
 * orthographic camera. Construct and OnEnabled subscribe the handlers, which act only while
 * Listens allows it. Changes of position pass through PlaceAt and changes of size through Zoom, so
 * the limits hold for the player and for scripted glides alike. A glide takes control away, waits
 * while a stroke is drawn and gives control back at its end.
 */
#include "Game/DrawScripts/Input/CameraController.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Engine/UI/Devices.h"
#include "Game/DrawScripts/Input/InputRouter.h"

namespace quenrel {

void CameraController::OnCreated() { _cam = GetNode().Get<Camera>(); }

void CameraController::Construct(InputRouter* input) {
    if (_input == input) return;
    // Must come before the assignment, while _input is still the old router, or its subscriptions
    // would stay.
    OnDisabled();
    _input = input;
    if (IsActive()) OnEnabled();
}

void CameraController::OnEnabled() {
    if (!_input) return;
    _input->Pinch.Subscribe(this, &CameraController::OnPinch);
    _input->TwoFingerPan.Subscribe(this, &CameraController::OnPan);
    _input->TwoFingerRotate.Subscribe(this, &CameraController::OnRotate);
    _input->Wheel.Subscribe(this, &CameraController::OnWheel);
}

void CameraController::OnDisabled() {
    if (!_input) return;
    _input->Pinch.UnsubscribeAll(this);
    _input->TwoFingerPan.UnsubscribeAll(this);
    _input->TwoFingerRotate.UnsubscribeAll(this);
    _input->Wheel.UnsubscribeAll(this);
}

void CameraController::EnableControl(bool enabled) {
    _controlEnabled = enabled;
    if (!enabled && _input) _input->ResetState();
}

// Nobody pulls the paper from under a stroke, which would leap across it.
bool CameraController::IsHeldByStroke() const { return _input && _input->HasStroke(); }

bool CameraController::Listens() const {
    return _controlEnabled && _cam && _input && !_input->IsPointerOverUI() && !IsHeldByStroke();
}

template <class Change>
void CameraController::ChangeAround(Vec2 point, Change change) {
    const Vec3 before = _cam->ScreenToWorld(point);
    change();
    // Moves the camera by as much as the world point under the fingers has shifted. PlaceAt may
    // cut this short at a limit, and then the point slips.
    MoveBy((before - _cam->ScreenToWorld(point)).XY());
}

void CameraController::OnPinch(float delta, Vec2 center) {
    if (!Listens()) return;
    // Fingers that move 40 pixels apart give -40, which makes a size of 5 into 5 - 0.25 * 40 / 60
    // = 4.83.
    ChangeAround(center, [&] { Zoom(_cam->orthographicSize + pinchSensitivity * delta / 60); });
}

void CameraController::OnWheel(float notches) {
    if (Listens()) Zoom(_cam->orthographicSize - wheelZoomSensitivity * notches);
}

void CameraController::OnPan(Vec2 previousCenter, Vec2 center) {
    // Previous minus new, so the camera goes against the fingers and the paper follows them.
    if (Listens()) MoveBy((_cam->ScreenToWorld(previousCenter) - _cam->ScreenToWorld(center)).XY());
}

void CameraController::OnRotate(float degrees, Vec2 center) {
    if (!Listens()) return;
    ChangeAround(center, [&] {
        Node& node = _cam->GetNode();
        node.SetRotation(Quat::FromEuler(node.Rotation().ToEuler() - Vec3(0, 0, degrees * rotateSensitivity)));
    });
}

void CameraController::OnUpdate() {
    const MouseState& mouse = Devices::Current().mouse;
    if (!_controlEnabled || !_cam || !mouse.present) return;
    // The frame of the press only records where the drag begins.
    if (mouse.middle && !mouse.middlePressed && !IsHeldByStroke()) {
        MoveBy((_cam->ScreenToWorld(_lastPanPos) - _cam->ScreenToWorld(mouse.position)).XY());
    }
    // Recorded during a stroke as well, so a drag that continues after it doesn't leap.
    _lastPanPos = mouse.position;
}

void CameraController::MoveBy(Vec2 offset) { PlaceAt(_cam->GetNode().Position() + offset); }

void CameraController::PlaceAt(Vec3 position) {
    // Limits the view's centre, not its edges; z is kept.
    _cam->GetNode().SetPosition({std::clamp(position.x, panLimitMin.x, panLimitMax.x),
                                 std::clamp(position.y, panLimitMin.y, panLimitMax.y), position.z});
}

void CameraController::Zoom(float size) {
    size = std::clamp(size, minZoom, maxZoom);
    // Listeners hear only of real changes: at a limit, further notches raise nothing.
    if (std::abs(size - _cam->orthographicSize) < 0.001f) return;
    _cam->orthographicSize = size;
    OnZoomChanged.Raise(size);
}

void CameraController::MoveToPosition(Vec3 targetPos, float targetSize, float duration) {
    StopRoutine(_move);
    if (_cam) _move = StartRoutine(Move(targetPos, targetSize, duration));
}

Routine CameraController::Move(Vec3 targetPos, float targetSize, float duration) {
    // Also cancels a stroke in progress; the wait below is for strokes begun during the glide.
    EnableControl(false);
    Node& node = _cam->GetNode();
    const Vec3 startPos = node.Position();
    const Quat startRotation = node.Rotation();
    const float startSize = _cam->orthographicSize;
    for (float t = 0; t < 1;) {
        while (IsHeldByStroke()) co_await NextFrame{};
        // Time counts only after the wait, so the glide resumes where it stopped. The minimum
        // prevents a division by zero.
        t += Time::Delta() / std::max(duration, 0.0001f);
        const float e = SmoothStep(t);
        node.SetRotation(Slerp(startRotation, {}, e));
        PlaceAt(Lerp(startPos, targetPos, e));
        Zoom(Lerp(startSize, targetSize, e));
        co_await NextFrame{};
    }
    // Sets the exact goal, free of rounding from the last step.
    node.SetRotation({});
    PlaceAt(targetPos);
    Zoom(targetSize);
    // Control is on after a glide, even if it was off before.
    EnableControl(true);
}

}  // namespace quenrel

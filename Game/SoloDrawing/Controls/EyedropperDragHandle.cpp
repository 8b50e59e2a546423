/*
 * Moves a picture along with a finger and reports where its tip is. A press notes the home
 * position and two offsets, which hold for the whole drag: the grip places the picture, the tip
 * offset goes into the events. Letting go or breaking off ends the drag with one last event, and a
 * tween brings the picture home.
 */
#include "Game/SoloDrawing/Controls/EyedropperDragHandle.h"

namespace quenrel {

namespace {
constexpr float kPickupTilt = 5;        // degrees
constexpr float kLeastMovement = 0.1f;  // canvas units
}  // namespace

void EyedropperDragHandle::OnCreated() {
    if (!_visualRoot) _visualRoot = Rectangle::Of(GetNode());
    if (!_animatedRoot) _animatedRoot = _visualRoot->GetNode();
}

void EyedropperDragHandle::OnDisabled() {
    // The home is known only after a first press, so it is put back only during a drag or on the
    // way home.
    if (std::exchange(_dragging, false) || _moveTween.IsRunning()) _visualRoot->GetNode().SetLocalPosition(_home);
    for (Tween* tween : {&_moveTween, &_scaleTween, &_rotationTween}) tween->Kill();
    _animatedRoot->SetLocalRotation({});
    _animatedRoot->SetLocalScale({1, 1, 1});
}

// --- the finger ---------------------------------------------------------------------------------------------------

void EyedropperDragHandle::OnPointerDown(const PointerEvent& event) {
    if (_dragging) return;
    Node& visual = _visualRoot->GetNode();
    if (!_moveTween.IsRunning()) _home = visual.LocalPosition();  // else it was caught on its way there
    _moveTween.Kill();
    // Back home first, so that grip and tip offset are measured from there and not from somewhere
    // on the way.
    visual.SetLocalPosition(_home);
    _grip = _home.XY() - visual.Parent()->LocalPoint(event.position).XY();
    const Rectangle& tip = _samplePoint ? *_samplePoint : *_visualRoot;
    _tipOffset = tip.GetNode().Position().XY() - event.position;
    _dragging = true;
    Tilt(kPickupTilt, _pickupScale, _pickupDuration, _pickupEase);
    _startedAt = event.position + _tipOffset;
    DragStarted.Raise(_startedAt);
}

void EyedropperDragHandle::Follow(Vec2 pixel) {
    Node& visual = _visualRoot->GetNode();
    const Vec2 before = visual.LocalPosition().XY();
    const Vec2 now = visual.Parent()->LocalPoint(pixel).XY() + _grip;
    visual.SetLocalPosition(now);
    // Hardly a movement: the tilt stays as it is instead of starting over.
    if ((now - before).Length() < kLeastMovement) return;
    // By default 10 units to the right give 3.5 degrees, and 30 would give 10.5 but stop at 9. The
    // sign is turned around in the call below.
    const float tilt = std::clamp((now.x - before.x) * _dragTiltSensitivity, -_maxDragTiltAngle, _maxDragTiltAngle);
    Tilt(-tilt, _dragScale, _dragTiltDuration, Easing::OutQuad);
}

void EyedropperDragHandle::OnDrag(const PointerEvent& event) {
    if (!_dragging) return;
    Follow(event.position);
    Dragged.Raise(event.position + _tipOffset);
}

void EyedropperDragHandle::OnPointerUp(const PointerEvent& event) {
    if (!_dragging) return;
    Follow(event.position);
    _dragging = false;
    DragEnded.Raise(event.position + _tipOffset);
    StartRoutine(ReturnOnceRead());
}

void EyedropperDragHandle::OnPointerCancelled() {
    // Ends the drag before the event goes out, so that a second cancel or a late lift does
    // nothing.
    if (!std::exchange(_dragging, false)) return;
    DragEnded.Raise(_startedAt);  // for nothing
    ReturnHome();
}

// --- its movements ------------------------------------------------------------------------------------------------

void EyedropperDragHandle::Tilt(float degrees, float scale, float seconds, Easing scaleEase) {
    _scaleTween.Kill();
    _rotationTween.Kill();
    _scaleTween = ScaleTo(*_animatedRoot, scale, seconds).Ease(scaleEase);
    _rotationTween = RotateTo(*_animatedRoot, {0, 0, degrees}, seconds);
}

// The colour under its tip is read from this frame's picture. On its way it would cover it.
Routine EyedropperDragHandle::ReturnOnceRead() {
    co_await EndOfFrame{};
    ReturnHome();
}

void EyedropperDragHandle::ReturnHome() {
    _moveTween = MoveTo(_visualRoot->GetNode(), _home, _returnDuration).Ease(_returnEase);
    // A little shorter than the way itself, 0.187 of 0.22 seconds by default, so it is upright
    // before it arrives.
    Tilt(0, 1, 0.85f * _returnDuration, Easing::OutQuad);
}

}  // namespace quenrel

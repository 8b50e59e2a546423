#pragma once

#include "Engine/Async/Routine.h"
#include "Engine/Base/Event.h"
#include "Engine/Base/Fields.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// An eyedropper that the finger takes along. Its events say where its tip is, which isn't where the finger is: that
// would hide the colour. Pixels of the screen, all of them.
class EyedropperDragHandle : public Component, public IPointerTarget, public IDragTarget {
public:
    float _pickupScale = 1.12f, _dragScale = 1.06f;
    float _pickupDuration = 0.12f, _dragTiltDuration = 0.08f, _returnDuration = 0.22f;
    float _maxDragTiltAngle = 9;
    float _dragTiltSensitivity = 0.35f;  // degrees a canvas unit sideways
    Easing _pickupEase = Easing::OutBack, _returnEase = Easing::OutBack;
    FIELDS(_visualRoot, _samplePoint, _animatedRoot, _pickupScale, _dragScale, _pickupDuration, _dragTiltDuration,
           _returnDuration, _maxDragTiltAngle, _dragTiltSensitivity, _pickupEase, _returnEase)

    Event<Vec2> DragStarted, Dragged, DragEnded;

    void OnCreated() override;
    void OnDisabled() override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerCancelled() override;
    void OnDrag(const PointerEvent& event) override;

private:
    void Follow(Vec2 pixel);
    void Tilt(float degrees, float scale, float seconds, Easing scaleEase);
    Routine ReturnOnceRead();
    void ReturnHome();

    Ref<Rectangle> _visualRoot;   // what moves; the handle's own rectangle when none is named
    Ref<Rectangle> _samplePoint;  // its pivot is the tip
    Ref<Node> _animatedRoot;      // what grows and tilts
    Vec3 _home;                   // of the visual root
    Vec2 _grip;                   // from the finger to the visual root, in its parent's space
    Vec2 _tipOffset;              // from the finger to the tip, in pixels
    Vec2 _startedAt;              // where the tip was
    bool _dragging = false;
    Tween _moveTween, _scaleTween, _rotationTween;
};

}  // namespace quenrel

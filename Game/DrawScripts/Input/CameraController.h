// Lets the player move the view of the drawing with two fingers, the wheel or the middle mouse button, and glides to
// places by itself.
#pragma once

#include "Engine/Base/Event.h"
#include "Engine/Graphics/Camera.h"

namespace quenrel {

class InputRouter;

class CameraController : public Component {
public:
    Vec2 panLimitMin{-20, -10}, panLimitMax{20, 10};
    float minZoom = 0.5f, maxZoom = 11;  // half the view's height in world units
    float wheelZoomSensitivity = 2.5f;   // of that, a notch
    float pinchSensitivity = 0.25f;      // of that, 60 pixels that fingers come closer
    float rotateSensitivity = 1.25f;     // degrees a degree
    FIELDS(panLimitMin, panLimitMax, minZoom, maxZoom, wheelZoomSensitivity, pinchSensitivity, rotateSensitivity)

    Event<float> OnZoomChanged;  // the new size

    void Construct(InputRouter* input);
    // Off: the player's gestures do nothing, and a stroke in progress is cancelled.
    void EnableControl(bool enabled);
    // Takes the place of a move that is still under way. The player can't steer meanwhile, but draw: the view rests
    // under a stroke, so that it comes out as the hand went.
    void MoveToPosition(Vec3 targetPos, float targetSize, float duration);
    float MinZoom() const { return minZoom; }
    float MaxZoom() const { return maxZoom; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    bool IsHeldByStroke() const;
    bool Listens() const;
    void OnPinch(float delta, Vec2 center);
    void OnWheel(float notches);
    void OnPan(Vec2 previousCenter, Vec2 center);
    void OnRotate(float degrees, Vec2 center);
    Routine Move(Vec3 targetPos, float targetSize, float duration);
    void MoveBy(Vec2 offset);
    void PlaceAt(Vec3 position);  // within the limits
    void Zoom(float size);
    // Changes the view and brings what was under the point back there.
    template <class Change>
    void ChangeAround(Vec2 point, Change change);

    Ref<Camera> _cam;
    Ref<InputRouter> _input;
    bool _controlEnabled = true;
    Vec2 _lastPanPos;  // of the mouse
    RoutineHandle _move;
};

}  // namespace quenrel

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
    float wheelZoomSensitivity = 2.5f;   // of that size, a notch
    float pinchSensitivity = 0.25f;      // of that size, a pixel and second
    float rotateSensitivity = 1.25f;
    FIELDS(panLimitMin, panLimitMax, minZoom, maxZoom, wheelZoomSensitivity, pinchSensitivity, rotateSensitivity)

    Event<float> OnZoomChanged;  // the new size

    void Construct(InputRouter* input);
    void EnableControl(bool enabled);
    // Replaces a move that is still under way. The player can't steer meanwhile.
    void MoveToPosition(Vec3 targetPos, float targetSize, float duration);
    float MinZoom() const { return minZoom; }
    float MaxZoom() const { return maxZoom; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;

private:
    Ref<Camera> _cam;
    Ref<InputRouter> _input;
};

}  // namespace quenrel

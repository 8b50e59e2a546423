// Brings the current step's hint into view.
#pragma once

#include "Engine/Base/Ref.h"

namespace quenrel {

class Camera;
class CameraController;
class SplineStepHostBase;

class CameraFocusManager {
public:
    explicit CameraFocusManager(Camera* camera);
    void MoveCameraToHint(SplineStepHostBase* hint);
    // Once a frame: a hint that was brought into view may be cut off when the window has become narrower since.
    void KeepInView(SplineStepHostBase* hint);

private:
    Ref<Camera> _camera;
    Ref<CameraController> _cameraController;
    float _aspect = 0;  // that it last reckoned with
};

}  // namespace quenrel

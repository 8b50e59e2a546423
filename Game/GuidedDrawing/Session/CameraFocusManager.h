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

private:
    Ref<Camera> _camera;
    Ref<CameraController> _cameraController;
};

}  // namespace quenrel

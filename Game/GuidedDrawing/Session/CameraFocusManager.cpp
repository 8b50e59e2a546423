/*
 * Centres the camera on a hint's reference splines, and changes the zoom only when the padded hint
 * fills too little or too much of the view. Each move notes the aspect ratio, and the check made
 * once a frame moves the camera again only when the view has become narrower than that.
 */
#include "Game/GuidedDrawing/Session/CameraFocusManager.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHostBase.h"

namespace quenrel {

namespace {

constexpr float kLeftPadding = 0.6f, kRightPadding = 0.6f, kTopPadding = 0.2f, kBottomPadding = 0;
constexpr float kLeastFill = 0.35f, kMostFill = 0.8f;  // of the view, by the hint with its padding
constexpr float kDuration = 1;

}  // namespace

CameraFocusManager::CameraFocusManager(Camera* camera)
    : _camera(camera), _cameraController(camera ? camera->GetNode().Get<CameraController>() : nullptr) {}

void CameraFocusManager::KeepInView(SplineStepHostBase* hint) {
    if (_camera && _camera->Aspect() < _aspect) MoveCameraToHint(hint);
}

void CameraFocusManager::MoveCameraToHint(SplineStepHostBase* hint) {
    if (!hint || !_camera) return;
    // Noted before the early returns below, so that a hint without splines is not tried again each
    // frame.
    _aspect = _camera->Aspect();
    Bounds bounds;
    if (const SplineContainer* container = hint->GetReferenceSplines()) {
        for (const Spline& spline : container->splines) {
            for (const Knot& knot : spline.Knots()) bounds.Add(hint->GetNode().WorldPoint(knot.position));
        }
    }
    if (bounds.Size().LengthSquared() < 1e-10f) return;
    if (!_cameraController) return LogWarning("CameraController was not found on the main camera.");

    const float width = bounds.Size().x + kLeftPadding + kRightPadding;
    const float height = bounds.Size().y + kTopPadding + kBottomPadding;
    float size = _camera->orthographicSize;
    // The orthographic size is half the view's height, hence the 2. At size 5, a padded hint 12
    // high has a fill of 1.2; the wanted fill is then 0.8, and the size becomes 5 * 1.2 / 0.8 =
    // 7.5, if the zoom limits allow it.
    const float fill = std::max(height, width / _aspect) / (2 * size);
    if (fill < kLeastFill || fill > kMostFill) {
        const float wanted = std::clamp(fill, kLeastFill, kMostFill);
        size = std::clamp(size * fill / wanted, _cameraController->minZoom, _cameraController->maxZoom);
    }
    _cameraController->MoveToPosition(Vec3(bounds.Center().XY(), _camera->GetNode().Position().z), size, kDuration);
}

}  // namespace quenrel

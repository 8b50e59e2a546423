/*
 * Tells whether a box is partly or wholly in a camera's view by comparing its bounds in clip space
 * with the view's square.
 */
#include "Game/DrawScripts/Input/CameraExtensions.h"

namespace quenrel::CameraExtensions {

namespace {

// The view is -1 .. 1 on both axes.
Bounds InView(const Camera& camera, const Bounds& bounds) { return bounds.Transformed(camera.ToClip()); }

}  // namespace

bool IsObjectVisible(const Camera& camera, const Bounds& bounds) {
    const Bounds box = InView(camera, bounds);
    // Touching an edge counts as visible. Empty bounds are neither visible nor fully visible.
    return !box.IsEmpty() && box.min.x <= 1 && box.min.y <= 1 && box.max.x >= -1 && box.max.y >= -1;
}

bool IsBoundsFullyVisible(const Camera& camera, const Bounds& bounds) {
    const Bounds box = InView(camera, bounds);
    return !box.IsEmpty() && box.min.x >= -1 && box.min.y >= -1 && box.max.x <= 1 && box.max.y <= 1;
}

}  // namespace quenrel::CameraExtensions

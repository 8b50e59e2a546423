// What a camera sees of a box. Depth doesn't count: the camera sees all of it.
#pragma once

#include "Engine/Graphics/Camera.h"

namespace quenrel::CameraExtensions {

// Under a turned camera a box just outside a corner of the view may count as visible.
bool IsObjectVisible(const Camera& camera, const Bounds& bounds);
bool IsBoundsFullyVisible(const Camera& camera, const Bounds& bounds);

}  // namespace quenrel::CameraExtensions

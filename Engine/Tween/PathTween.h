#pragma once

#include <vector>

#include "Engine/Tween/Tween.h"

namespace quenrel {

// From where the node is, on a smooth curve (Catmull-Rom) through these points of the world. The easing alone decides
// the speed, however far apart the points are: each piece is measured in `resolution` straight steps.
Tween MoveAlong(Node& node, std::vector<Vec3> points, float seconds, int resolution = 10);

}  // namespace quenrel

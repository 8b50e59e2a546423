// The curves of drawings as SVG spells them.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "Engine/Spline/Spline.h"

namespace quenrel {

// What is wrong in a drawing's file, for whoever drew it.
struct DrawingError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// 100 units of a drawing are one world unit, and its middle (1000, 500) is the world's origin.
Vec3 DrawingToWorld(Vec2 p);

// One curve of straight lines and cubic Béziers: "M", then "L" and "C", perhaps "Z", all absolute. Throws DrawingError.
Spline SplineFromSvgPath(std::string_view path);

}  // namespace quenrel

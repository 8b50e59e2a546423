// The curves of drawings as SVG spells them. What makes no sense is a DrawingError.
#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "Engine/Spline/Spline.h"
#include "Engine/UI/Affine.h"

namespace quenrel {

constexpr float kPixelCell = 0.6f;  // of pixel pictures, in world units

// What is wrong in a drawing's file, for whoever drew it.
struct DrawingError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// 100 units of a drawing are one world unit, and its middle (1000, 500) is the world's origin.
Vec3 DrawingToWorld(Vec2 p);
Vec2 WorldToDrawing(Vec3 p);

// A list such as "translate(10 20) rotate(45)"; an empty one leaves all where it is.
Affine ReadSvgTransform(std::string_view list);

// One curve, with any of SVG's commands, placed on the drawing by the transform.
Spline SplineFromSvgPath(std::string_view path, const Affine& transform = {});

}  // namespace quenrel

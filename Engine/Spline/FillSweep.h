// Fills an outline that meets itself in corners only, by the non-zero rule.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Engine/Spline/GridOutline.h"

namespace quenrel {

// Adds the triangles, counter-clockwise, as numbers of vertices. False when the outline meets itself anywhere else than
// in corners: the triangles mean nothing then.
bool FillByCorners(std::span<const GridPoint> outline, std::vector<uint32_t>& triangles);

}  // namespace quenrel

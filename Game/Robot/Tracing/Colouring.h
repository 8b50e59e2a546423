// The strokes that colour a shape with a brush of some width, without leaving it.
#pragma once

#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

using Way = std::vector<Vec2>;

std::vector<Way> EdgeStrokes(const Way& shape, float width);        // along the inside of the edge, just touching it
std::vector<Way> FillStrokes(Way shape, float width, float slant);  // to and fro; the slant is in radians

}  // namespace quenrel

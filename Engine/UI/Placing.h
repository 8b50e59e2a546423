// Where a rectangle stands in its parent, as templates write it: see Rectangle.h.
#pragma once

#include <string_view>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Placing {
    Vec2 anchorMin, anchorMax, offsetMin, offsetMax;
};
bool FromText(std::string_view text, Placing& value);

// "top", "left top", or two shares.
bool PivotFromText(std::string_view text, Vec2& pivot);

}  // namespace quenrel

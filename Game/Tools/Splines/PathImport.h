#pragma once

#include <string_view>

#include "Engine/Spline/Spline.h"

namespace quenrel {

// One spline through all that the commands M, L, H, V, C, S and Z draw. Every letter begins a command, an exponent's
// too; other commands and broken numbers are logged and skipped. A closed path has its first point as its last knot.
Spline ExtractCurvesFromPath(std::string_view dValue);

}  // namespace quenrel

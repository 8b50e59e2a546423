#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct SplineSmotherUtil {
    // A smooth line through all control points, each span in `subdivisions` (at least 1) pieces. Where two spans meet,
    // their point comes twice.
    static std::vector<Vec2> GetCatmullRomPositions(std::span<const Vec2> controlPoints, int subdivisions);
};

}  // namespace quenrel

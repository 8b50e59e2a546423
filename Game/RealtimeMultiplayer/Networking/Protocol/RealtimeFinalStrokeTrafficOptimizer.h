// Finished strokes are sent with as few points as still show them well.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct RealtimeFinalStrokeTrafficOptimizer {
    // Keeps both ends and what lies at least so far from the last point kept; of that at most `maxPoints`, taken
    // evenly. 0 leaves the number to the stroke's length.
    static std::vector<Vec3> SimplifyPoints(std::span<const Vec3> points, int maxPoints, float minPointDistanceWorld);
    static int ResolveMaxRecoveryPoints(int pointCount);
};

}  // namespace quenrel

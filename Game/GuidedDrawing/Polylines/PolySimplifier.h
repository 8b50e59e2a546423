// Thins a stroke's points before it is saved. From any thread.
#pragma once

#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct PolySimplifier {
    // Keeps the corners and drops what lies within the tolerance of a straight line.
    static void SimplifyWithCorners(std::vector<Vec3>& pts, float tolerance, float lineWidth, int pad, float acuteDeg,
                                    float reverseDeg, float minSegMul);
    // Drops points that repeat the last kept one; eps2 is a squared distance.
    static void RemoveNearDuplicates(std::vector<Vec3>& pts, double eps2);
};

}  // namespace quenrel

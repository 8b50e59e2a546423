// Finished strokes are sent with as few points as still show them well.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"

namespace quenrel {

struct RealtimeFinalStrokeTrafficOptimizer {
    static constexpr float DefaultMinPointDistanceWorld = 0.012f;
    static constexpr size_t kMostPoints = 200;  // of a stroke that all games keep as it was sent

    // Leaves out what a line doesn't need to stay within `tolerance` of its way: points on straight stretches.
    static std::vector<Vec2> DropStraightStretches(std::span<const Vec2> line, float tolerance);
    // Keeps both ends and what lies at least so far from the last point kept; of that at most `maxPoints`, taken
    // evenly. 0 leaves the number to the stroke's length.
    static std::vector<Vec3> SimplifyPoints(std::span<const Vec3> points, int maxPoints, float minPointDistanceWorld);
    static FinalStrokeData SimplifyFinalStroke(FinalStrokeData stroke, int maxPoints = 0,
                                               float minPointDistanceWorld = DefaultMinPointDistanceWorld);
    static int GetPointCount(const FinalStrokeData& stroke);  // those with both an x and a y
    static int ResolveMaxRecoveryPoints(int pointCount);
};

}  // namespace quenrel

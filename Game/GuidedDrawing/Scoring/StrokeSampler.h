// The points of strokes as the scorers see them: on the page, without depth.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class DrawnLine;

class StrokeSampler {
public:
    // Good until the next call: all strokes share one buffer.
    std::span<const Vec2> GetLinePoints2D(const DrawnLine& line);

private:
    std::vector<Vec2> _points;
};

}  // namespace quenrel

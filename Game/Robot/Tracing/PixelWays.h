// How to fill shapes of whole cells with a square brush.
#pragma once

#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct PixelWays {
    // `shapes` are outlines in the world; the brush is so many cells wide.
    PixelWays(const std::vector<std::vector<Vec2>>& shapes, int brush);

    std::vector<std::vector<Vec2>> strokes;  // of the brush's middle, which together paint every cell
    int spills = 0;                          // places where the brush is too wide, and paints beside the shapes
};

}  // namespace quenrel

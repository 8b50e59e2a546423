// Finished strokes for tests and benchmarks of rooms.
#pragma once

#include <cmath>

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"

namespace quenrel {

// A wave whose points are far enough apart to be kept. Each number gives another stroke; it has no owner yet.
inline FinalStrokeData NumberedStroke(int number, int points = 10) {
    FinalStrokeData stroke{.stepIndex = number % 7,
                           .lineWidth = 0.14f,
                           .r = 0.93f,
                           .g = 0.41f,
                           .b = 0.27f,
                           .a = 1,
                           .sortingLayer = "Contour",
                           .sortingOrder = number,
                           .lineType = 1};
    for (int i = 0; i < points; ++i) {
        stroke.xs.push_back(-3.1f + 0.02137f * static_cast<float>(i));
        stroke.ys.push_back(0.003f * static_cast<float>(number) + std::sin(0.05f * static_cast<float>(i)));
    }
    return stroke;
}

}  // namespace quenrel

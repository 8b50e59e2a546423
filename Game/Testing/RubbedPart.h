// For tests and benchmarks: the most paint that a child puts on its part of a picture.
#pragma once

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"

namespace quenrel {

inline FinalStrokeData WideWash(int stepIndex, int number) {
    return {.stepIndex = stepIndex,
            .lineWidth = 0.35f,
            .r = 0.3f,
            .g = 0.7f,
            .b = 1,
            .a = 1,
            .sortingLayer = "Contour",
            .sortingOrder = number,
            .lineType = static_cast<int>(LineDrawnType::StampWatercolor)};
}

// Every step is rubbed over with the widest watercolour: to and fro over all that the step covers, each way half on the
// one before, lifting the brush now and then.
inline std::vector<FinalStrokeData> RubOver(const DrawingTemplate& part) {
    constexpr float kUntilLifted = 40;  // units
    std::vector<FinalStrokeData> strokes;
    for (int step = 0; step < std::ssize(part.Steps()); ++step) {
        Bounds area;
        for (const Spline& spline : part.Steps()[static_cast<size_t>(step)].splines) {
            for (const Vec3 point : spline.Flatten(0.05f)) area.Add(point);
        }
        float length = kUntilLifted;
        for (float y = area.min.y; y <= area.max.y; y += 0.35f * kInkWidthMul / 2) {
            if (length >= kUntilLifted) {
                strokes.push_back(WideWash(step, static_cast<int>(strokes.size())));
                length = 0;
            }
            for (const float x : {area.min.x, area.max.x}) {
                strokes.back().xs.push_back(x);
                strokes.back().ys.push_back(y);
            }
            length += area.Size().x;
        }
    }
    return strokes;
}

}  // namespace quenrel

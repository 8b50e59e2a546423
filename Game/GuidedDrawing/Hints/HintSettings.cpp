/*
 * Keeps brush widths on their grid: both setters here end in the same clamping, while the public
 * fields can hold anything until that runs.
 */
#include "Game/GuidedDrawing/Hints/HintSettings.h"

#include "Engine/Base/Math.h"
#include "Game/DrawScripts/Brushes/BrushWidthMode.h"

namespace quenrel {

namespace {
constexpr float kWidthStep = 0.005f;
}

void HintSettings::SetLineType(LineDrawnType value) {
    _lineType = value;
    ClampForHint();
}

float HintSettings::GetBrushWidth(BrushWidthMode mode) const {
    return mode == BrushWidthMode::PixelDiscrete ? static_cast<float>(pixelBrushSize) : lineWidth;
}

void HintSettings::SetBrushWidth(BrushWidthMode mode, float value) {
    if (mode == BrushWidthMode::PixelDiscrete) {
        // Infinity and NaN have no whole number to be rounded to.
        pixelBrushSize = std::isfinite(value) ? RoundHalfEven(value) : 1;
    } else {
        lineWidth = value;
    }
    ClampForHint();
}

void HintSettings::ClampForHint() {
    // Both limits are whole steps, 2 and 70, so rounding after the clamp can't leave the range.
    lineWidth = static_cast<float>(RoundHalfEven(std::clamp(lineWidth, 0.01f, 0.35f) / kWidthStep)) * kWidthStep;
    pixelBrushSize = std::clamp(pixelBrushSize, 1, 3);
}

}  // namespace quenrel

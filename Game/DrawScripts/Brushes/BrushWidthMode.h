// What the width slider sets, and from where to where.
#pragma once

namespace quenrel {

enum class BrushWidthMode {
    ContinuousWorld = 0,  // a width in world units
    PixelDiscrete = 1,    // a whole number of cells
};

struct LineWidthUiConfig {
    float Min = 0, Max = 0;
    bool WholeNumbers = false;
    constexpr bool operator==(const LineWidthUiConfig&) const = default;
};

}  // namespace quenrel

// The sorting layer that a step is drawn on.
#pragma once

#include <string>

namespace quenrel {

enum class LineDrawnType;

// Layer02 to Layer34 lie between the two that are named.
enum class HintRenderLayer {
    Auto = 0,
    LegacySketch = 1,
    LegacyFill = 2,
    LegacyContour = 3,
    Layer01 = 101,
    Layer35 = 135
};

struct HintRenderLayerUtility {
    // Auto, and whatever isn't a layer, goes by the line type.
    static std::string ToSortingLayerName(HintRenderLayer layer, LineDrawnType fallbackType);
    static std::string GetLegacySortingLayerName(LineDrawnType lineType);
};

}  // namespace quenrel

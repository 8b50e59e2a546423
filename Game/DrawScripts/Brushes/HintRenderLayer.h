// The sorting layer that a step is drawn on.
#pragma once

#include <string>

namespace quenrel {

enum class LineDrawnType;

// LayerNN is 100 + NN; not all of them need a name here.
enum class HintRenderLayer {
    Auto = 0,
    LegacySketch = 1,
    LegacyFill = 2,
    LegacyContour = 3,
    Layer01 = 101,
    Layer18 = 118,
    Layer35 = 135
};

struct HintRenderLayerUtility {
    // Auto, and whatever isn't a layer, goes by the line type.
    static std::string ToSortingLayerName(HintRenderLayer layer, LineDrawnType fallbackType);
    static std::string GetLegacySortingLayerName(LineDrawnType lineType);
};

}  // namespace quenrel

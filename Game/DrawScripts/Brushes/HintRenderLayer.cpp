/*
 * Turns a step's layer setting into the name of a sorting layer. The legacy values map to fixed
 * names, a numbered layer gets a name built from its number, and the rest is decided by the line
 * type.
 */
#include "Game/DrawScripts/Brushes/HintRenderLayer.h"

#include <fmt/format.h>

#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

std::string HintRenderLayerUtility::ToSortingLayerName(HintRenderLayer layer, LineDrawnType fallbackType) {
    switch (layer) {
        case HintRenderLayer::LegacySketch:
            return "Sketch";
        case HintRenderLayer::LegacyFill:
            return "Fill";
        case HintRenderLayer::LegacyContour:
            return "Contour";
        default:
            break;
    }
    // Auto (0), 100 and 136 all end up here, as does a stored number that has no name in the
    // enumeration.
    if (layer < HintRenderLayer::Layer01 || layer > HintRenderLayer::Layer35) {
        return GetLegacySortingLayerName(fallbackType);
    }
    // The distance from Layer01 plus one, padded to two digits: 101 gives "Layer01", 118 gives
    // "Layer18".
    return fmt::format("Layer{:02}", static_cast<int>(layer) - static_cast<int>(HintRenderLayer::Layer01) + 1);
}

std::string HintRenderLayerUtility::GetLegacySortingLayerName(LineDrawnType lineType) {
    switch (lineType) {
        case LineDrawnType::Sketch:
        case LineDrawnType::StampPencil:
            return "Sketch";
        // Pixel and the stamps other than StampPencil have no case here and get "Default".
        case LineDrawnType::Contour:
            return "Contour";
        case LineDrawnType::Fill:
            return "Fill";
        case LineDrawnType::NeonLine:
            return "NeonLine";
        default:
            return "Default";
    }
}

}  // namespace quenrel

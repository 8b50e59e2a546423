/*
 * Turns a received number into a line type, falling back on the name of the sorting layer.
 */
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"

namespace quenrel {

LineDrawnType RealtimeBrushNetworkUtility::ResolveNetworkLineType(int rawLineType, std::string_view sortingLayer) {
    const auto type = static_cast<LineDrawnType>(rawLineType);
    using Utility = LineDrawnTypeUtility;
    const bool isKnown = Utility::IsSelectableInStepDrawing(type) || Utility::IsSpecialLockedMode(type);
    // 0 is Sketch but also what a missing type looks like, so the layer name decides: 0 with
    // "Contour" gives Contour. The unused 6 goes the same way.
    return rawLineType > 0 && isKnown ? type : ResolveFromSortingLayer(sortingLayer);
}

LineDrawnType RealtimeBrushNetworkUtility::ResolveFromSortingLayer(std::string_view sortingLayer) {
    if (sortingLayer == "Sketch") return LineDrawnType::Sketch;
    if (sortingLayer == "Contour") return LineDrawnType::Contour;
    if (sortingLayer == "NeonLine") return LineDrawnType::NeonLine;
    return LineDrawnType::Fill;
}

}  // namespace quenrel

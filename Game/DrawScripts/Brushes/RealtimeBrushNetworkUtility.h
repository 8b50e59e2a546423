// Line types on their way to other players and back.
#pragma once

#include <string_view>

#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

struct RealtimeBrushNetworkUtility {
    static int ToNetworkLineType(LineDrawnType type) { return static_cast<int>(type); }
    // What arrived may be nonsense, or from a game that didn't send the type yet: then the sorting layer tells.
    static LineDrawnType ResolveNetworkLineType(int rawLineType, std::string_view sortingLayer);
    static LineDrawnType ResolveFromSortingLayer(std::string_view sortingLayer);
};

}  // namespace quenrel

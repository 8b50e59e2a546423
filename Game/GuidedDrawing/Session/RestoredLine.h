#pragma once

#include <optional>

#include "Game/GuidedDrawing/Session/LineData.h"

namespace quenrel {

class ILineTypeSettingsService;
class Node;
struct FinalStrokeData;
class HintSettings;

// A stroke of this player's that a room has kept, drawn again below its step. None when it makes no line.
std::optional<LineData> RestoreLine(const FinalStrokeData& stroke, int stepIndex, const HintSettings& hint,
                                    Node* stepRoot, ILineTypeSettingsService* lineTypes);

}  // namespace quenrel

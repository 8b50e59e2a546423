#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Game/Multiplayer/Ghosts/MultiplayerOpponentResult.h"
#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class DrawnLine;

// The player's finished part, the easel it stands on, and the ghosts, who usually still draw.
struct MultiplayerDrawingResult : Easel {
    std::string DrawingId;
    int PartIndex = 0;
    RemoteDrawingData LocalDrawingData;
    std::vector<MultiplayerOpponentResult> Opponents;
    std::vector<std::shared_ptr<DrawnLine>> Lines;
};

}  // namespace quenrel

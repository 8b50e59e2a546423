#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeOpponents.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class DrawnLine;

// The player's finished part, the easel it stands on, and the others, who may still be drawing. The drawer is off
// already; the view can still be moved.
struct RealtimeMultiplayerDrawingResult : Easel {
    int myActorNumber = 0;  // 0 when unknown
    DrawStatsDTO mine;      // as sent to the room
    std::vector<std::shared_ptr<DrawnLine>> lines;
    std::optional<DrawingData> LocalDrawingData;  // none when the snapshot failed
    std::unique_ptr<RealtimeOpponents> Remotes;   // never none; it goes on listening to the room
    std::string DrawingId;
};

}  // namespace quenrel

// What has been drawn in a room, for who comes back to it.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeMessages.h"

namespace quenrel {

// How a finished part comes alive.
struct RealtimePlanSnapshotItemDto {
    int actorNumber = 0;
    FinalDrawingAnimationPlan plan;
    FIELDS(actorNumber, plan)
};

struct RealtimeDrawingSnapshotDto {
    int ownerActorNumber = 0;              // who has drawn all of it; 0 for everybody's, which never travels
    std::vector<FinalStrokeData> strokes;  // each player's in their order
    std::vector<DrawStatsDTO> stats;       // of those who have finished
    std::vector<RealtimePlanSnapshotItemDto> plans;
    FIELDS(ownerActorNumber, strokes, stats, plans)
};

}  // namespace quenrel

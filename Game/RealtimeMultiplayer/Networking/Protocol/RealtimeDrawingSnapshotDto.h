// All that has been drawn in a room, for a player who comes back to it.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeMessages.h"

namespace quenrel {

struct RealtimeFinalStrokeSnapshotItemDto {
    int actorNumber = 0;
    int sequence = 0;  // its place in the room's order, from 1
    FinalStrokeData stroke;
    FIELDS(actorNumber, sequence, stroke)
    bool operator==(const RealtimeFinalStrokeSnapshotItemDto&) const = default;
};

// A stroke that its author has taken back, by the name that an undo gives it.
struct RealtimeUndoneStrokeDto {
    int actorNumber = 0;
    uint32_t stroke = 0;
    FIELDS(actorNumber, stroke)
};

// How a finished part comes alive.
struct RealtimePlanSnapshotItemDto {
    int actorNumber = 0;
    FinalDrawingAnimationPlan plan;
    FIELDS(actorNumber, plan)
};

struct RealtimeDrawingSnapshotDto {
    int ownerActorNumber = 0;  // who built it
    int revision = 0;
    std::vector<RealtimeFinalStrokeSnapshotItemDto> strokes;
    std::vector<DrawStatsDTO> stats;
    std::vector<int> removedActors;
    // Games of earlier builds know neither of these.
    std::vector<RealtimeUndoneStrokeDto> undone;
    std::vector<RealtimePlanSnapshotItemDto> plans;
    FIELDS(ownerActorNumber, revision, strokes, stats, removedActors, undone, plans)
};

}  // namespace quenrel

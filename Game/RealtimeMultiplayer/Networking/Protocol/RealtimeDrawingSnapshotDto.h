// All that has been drawn in a room, for a player who comes back to it.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeMessages.h"

namespace quenrel {

struct RealtimeFinalStrokeSnapshotItemDto {
    int actorNumber = 0;
    int sequence = 0;  // its place in the room's order, from 1
    FinalStrokeData stroke;
    FIELDS(actorNumber, sequence, stroke)
    bool operator==(const RealtimeFinalStrokeSnapshotItemDto&) const = default;
};

struct RealtimeDrawingSnapshotDto {
    int ownerActorNumber = 0;  // who built it
    int revision = 0;
    std::vector<RealtimeFinalStrokeSnapshotItemDto> strokes;
    std::vector<DrawStatsDTO> stats;
    std::vector<int> removedActors;
    FIELDS(ownerActorNumber, revision, strokes, stats, removedActors)
};

}  // namespace quenrel

// One piece of a record's JSON text, as it travels. The fields' names are part of the protocol.
#pragma once

#include <string>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct RealtimeFinalStrokeChunkDto {
    int actorNumber = 0;  // the sender, whose record it is
    std::string transferId;
    int chunkIndex = 0;  // from 0
    int totalChunks = 0;
    std::string payload;
    FIELDS(actorNumber, transferId, chunkIndex, totalChunks, payload)
};

using FinalAnimationPlanChunkDto = RealtimeFinalStrokeChunkDto;

struct RealtimeDrawingSnapshotChunkDto {
    std::string transferId;
    int senderActorNumber = 0;
    int targetActorNumber = 0;
    int chunkIndex = 0;
    int totalChunks = 0;
    std::string payload;
    FIELDS(transferId, senderActorNumber, targetActorNumber, chunkIndex, totalChunks, payload)
};

}  // namespace quenrel

// A record made ready for a ghost to draw. This is all the heavy work of a replay, so it is done ahead, on a worker:
//
//   RemoteDrawingData record = ReadRemoteDrawing(json);
//   PreparedReplay replay = PrepareReplay(record, slot, level);
#pragma once

#include "Game/Multiplayer/Storage/RemoteDrawingData.h"
#include "Game/Multiplayer/Timeline/GhostPersonality.h"
#include "Game/Multiplayer/Timeline/ReplaySchedule.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

struct PreparedReplay : ReplaySchedule {
    GhostPersonality Personality;
    SeededRandom Rng{0};  // as the preparation left it: the playback goes on drawing from it
    bool UseTimeline = false;
    float TimelineTotalDurationSec = 0;
    // For the record, once the replay starts: the timeline's length, and without one what the record said.
    int DrawingDurationSeconds = 0;
};

// The same record, slot and level always give the same replay. The record is a checked one (ReadRemoteDrawing) whose
// DrawingDurationSeconds is still the stored value; its name and Index play no part. Safe on any thread.
PreparedReplay PrepareReplay(const RemoteDrawingData& data, int opponentIndex, PerformanceLevel level);

}  // namespace quenrel

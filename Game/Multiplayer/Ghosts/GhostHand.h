// Draws a ghost's strokes, one at a time and each when it is due, with the pen at its tip.
#pragma once

#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/Multiplayer/Ghosts/ReplayClock.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {

class GhostHand {
public:
    GhostHand(const PreparedReplay& replay, PenMarker* pen, ReplayClock& clock);  // it needs no pen

    // On the replay's clock; over at once when it is late.
    Routine Until(double moment);
    // Until it begins, with the pencil on its way there.
    Routine ReachFor(const LinePlaybackInfo& stroke);
    // Stopped on the way, it leaves the stroke as far as it got.
    Routine DrawLineAsync(IReplayLineRenderer& line, const LinePlaybackInfo& stroke);
    static void DrawAtOnce(IReplayLineRenderer& line, const LinePlaybackInfo& stroke);

private:
    Routine Grow(IReplayLineRenderer& line, const LinePlaybackInfo& stroke);
    void SetupMarker(const LinePlaybackInfo& stroke);
    void UpdateMarkerPose(std::span<const Vec3> points, int index);

    GhostPersonality _personality;
    Ref<PenMarker> _pen;
    ReplayClock& _clock;
    bool _useLightweightMarkerUpdates;  // on a weak device: half as many
    int _markerUpdates = 0;
};

}  // namespace quenrel

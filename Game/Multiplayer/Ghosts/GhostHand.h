// Draws a ghost's strokes, one at a time and each at its pace, with the pen at its tip.
#pragma once

#include "Game/DrawScripts/Strokes/IReplayLineRenderer.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {

class GhostHand {
public:
    GhostHand(const PreparedReplay& replay, PenMarker* pen);  // it needs no pen

    // Stopped on the way, it leaves the stroke as far as it got.
    Routine DrawLineAsync(IReplayLineRenderer& line, const LinePlaybackInfo& stroke);
    void ReachFor(const LinePlaybackInfo& stroke, float seconds);  // which is to begin then
    // What is left of a pause that follows what it did last: a frame that came late for that is made up for.
    float TimeLeftOf(float pause);
    // When, in the pause that follows it, a stroke is taken back: as a share of that pause.
    float DrawUndoMoment() { return DrawBetween(_rng, 0.35f, 0.65f); }

private:
    double CatchUp();
    void SetupMarker(const LinePlaybackInfo& stroke);
    void UpdateMarkerPose(std::span<const Vec3> points, int index);

    GhostPersonality _personality;
    SeededRandom _rng;
    Ref<PenMarker> _pen;
    bool _useLightweightMarkerUpdates;  // on a weak device: half as many
    int _markerUpdates = 0;
    double _due;  // when what it did last should have ended, in real time
};

}  // namespace quenrel

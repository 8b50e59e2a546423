// Draws saved strokes again: each participant's one after the other, all participants at the same time. The pace is the
// replay's own, however long the player took: a point a millisecond, a pixel a frame, and a short breath after each
// stroke.
//
// The participants must have empty roots at the start, and stay where they are until they are done or stopped.
#pragma once

#include <functional>

#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Replay/ReplayRuntimeHierarchy.h"

namespace quenrel {

class IRoutineRunner;

class ReplayPlaybackController {
public:
    using Completed = std::function<void(ReplayParticipantContext&)>;

    ReplayPlaybackController(IRoutineRunner* routineRunner, ReplayRuntimeHierarchy* runtimeHierarchy,
                             ReplayRendererType replayRendererType, ILineTypeSettingsService* lineTypeSettingsService)
        : _routineRunner(routineRunner),
          _runtimeHierarchy(runtimeHierarchy),
          _replayRendererType(replayRendererType),
          _factory(lineTypeSettingsService, false) {}

    void StartAll(std::span<ReplayParticipantContext> participants, const Completed& onParticipantCompleted);
    void StopAll(std::span<ReplayParticipantContext> participants);  // what is drawn stays, and nobody is told
    void CompleteAllInstantly(std::span<ReplayParticipantContext> participants);

private:
    Routine DisplayParticipantLinesAsync(ReplayParticipantContext& ctx, Completed onCompleted);
    Routine DrawLineAsync(IReplayLineRenderer& line, const LineDataForSave& src);
    Routine DrawTileStrokeAsync(ReplayParticipantContext& ctx, const LineDataForSave& src);
    void RenderParticipantInstantly(ReplayParticipantContext& ctx);
    IReplayLineRenderer* BeginLine(ReplayParticipantContext& ctx, const LineDataForSave& src);

    IRoutineRunner* _routineRunner;
    ReplayRuntimeHierarchy* _runtimeHierarchy;
    ReplayRendererType _replayRendererType;
    ReplayLineFactory _factory;
};

}  // namespace quenrel

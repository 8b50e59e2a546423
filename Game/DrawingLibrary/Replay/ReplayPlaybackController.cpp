/*
 * Replays strokes in one of two ways: as a routine per participant that spreads them over frames,
 * or in a single call. Lines go through the same beginning and the same finish in both, so the
 * result does not depend on the way. What is created is kept in the participant's context and
 * hangs below its step nodes.
 */
#include "Game/DrawingLibrary/Replay/ReplayPlaybackController.h"

#include "Engine/Base/Time.h"
#include "Game/DrawingLibrary/Replay/ReplayCells.h"
#include "Game/DrawingLibrary/Replay/ReplayTuning.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"

namespace quenrel {

namespace {

constexpr float kSecondsPerPoint = 0.001f;
constexpr float kCellsPerSecond = 60;
constexpr double kPauseAfterStroke = 0.1;

void FinishLine(IReplayLineRenderer& line, std::span<const Vec3> points, const LineDataForSave& src) {
    // The full set of points is given once more, whatever the line had grown to, and the effect is
    // attached only after that, so a growing line does not have one yet.
    line.BeginBatch();  // unless it has grown in one
    line.SetPositions(points);
    line.EndBatch();
    ReplayLineAnimationBinder::Attach(src.AnimationType, line);
}

}  // namespace

// None for a stroke that makes no sense.
IReplayLineRenderer* ReplayPlaybackController::BeginLine(ReplayParticipantContext& ctx, const LineDataForSave& src) {
    Node* stepRoot = _runtimeHierarchy->GetOrCreateReplayStepRoot(ctx, src);
    auto line = stepRoot ? _factory.CreateEmpty(src, _replayRendererType, stepRoot) : nullptr;
    if (!line) return nullptr;
    // The renderer is on the heap, so this pointer stays valid when the vector grows with later
    // strokes.
    return ctx.Lines.emplace_back(std::move(line)).get();
}

// --- stroke by stroke ------------------------------------------------------------------------------------------------

void ReplayPlaybackController::StartAll(std::span<ReplayParticipantContext> participants,
                                        const Completed& onParticipantCompleted) {
    for (ReplayParticipantContext& ctx : participants) {
        ctx.DisplayRoutine = _routineRunner->StartRoutine(DisplayParticipantLinesAsync(ctx, onParticipantCompleted));
    }
}

void ReplayPlaybackController::StopAll(std::span<ReplayParticipantContext> participants) {
    for (ReplayParticipantContext& ctx : participants) {
        _routineRunner->StopRoutine(std::exchange(ctx.DisplayRoutine, {}));
    }
}

// The callback is taken by value because the coroutine outlives the call that started it. The
// context is only referred to and must stay in place.
Routine ReplayPlaybackController::DisplayParticipantLinesAsync(ReplayParticipantContext& ctx, Completed onCompleted) {
    for (const LineDataForSave* src : ctx.SavedLines) {
        if (src->Kind == SavedLineKind::Tile) {
            co_await DrawTileStrokeAsync(ctx, *src);
        } else if (IReplayLineRenderer* line = BeginLine(ctx, *src)) {
            co_await DrawLineAsync(*line, *src);
        } else {
            // A line that could not be made takes no time, not even the pause.
            continue;
        }
        co_await Seconds{kPauseAfterStroke};
    }
    // Reached after the pause that follows the last stroke, and also when there were no strokes. A
    // stopped routine does not get here.
    if (onCompleted) onCompleted(ctx);
}

Routine ReplayPlaybackController::DrawLineAsync(IReplayLineRenderer& line, const LineDataForSave& src) {
    const std::vector<Vec3> points = ReplayTuning::GetSmoothedPoints(src);
    const int total = static_cast<int>(points.size());
    const float duration = static_cast<float>(total) * kSecondsPerPoint;
    GrowingLine growing(line, points, ReplayTuning::GetRebuildCost(src));
    // Without points the duration is 0 and the loop is skipped, so nothing is divided by zero.
    // With 200 points the line takes 0.2 s, and after 0.05 s about 50 of them are drawn. The clamp
    // catches a long frame that overshoots the end.
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Time::Delta();
        growing.GrowTo(std::max(static_cast<int>(Clamp01(elapsed / duration) * static_cast<float>(total)), 1));
        co_await NextFrame{};
    }
    FinishLine(line, points, src);
}

Routine ReplayPlaybackController::DrawTileStrokeAsync(ReplayParticipantContext& ctx, const LineDataForSave& src) {
    const Ref<TileMap> map = _runtimeHierarchy->GetOrCreateReplayTilemapForStep(ctx, src);
    float due = 1;
    for (const Cell cell : ReplayCells::Of(src)) {
        // The first cell is due at once. Then a frame at 60 per second earns one cell, and a frame
        // at 30 per second earns two. The limit just below 1 keeps a rounding error from costing a
        // whole extra frame.
        for (; due < 0.99f; due += kCellsPerSecond * Time::Delta()) co_await NextFrame{};
        // Asked for each cell, as frames may have passed since the last one.
        if (!map) co_return;
        _runtimeHierarchy->PaintCell(*map, cell, src.LineColor);
        --due;
    }
}

// --- all at once -----------------------------------------------------------------------------------------------------

void ReplayPlaybackController::CompleteAllInstantly(std::span<ReplayParticipantContext> participants) {
    // Adds to what the contexts hold, so a half-drawn page has to be emptied first. No completion
    // callback is called from here.
    for (ReplayParticipantContext& ctx : participants) RenderParticipantInstantly(ctx);
}

void ReplayPlaybackController::RenderParticipantInstantly(ReplayParticipantContext& ctx) {
    for (const LineDataForSave* src : ctx.SavedLines) {
        if (src->Kind != SavedLineKind::Tile) {
            IReplayLineRenderer* line = BeginLine(ctx, *src);
            if (line) FinishLine(*line, ReplayTuning::GetSmoothedPoints(*src), *src);
        } else if (TileMap* map = _runtimeHierarchy->GetOrCreateReplayTilemapForStep(ctx, *src)) {
            for (const Cell cell : ReplayCells::Of(*src)) _runtimeHierarchy->PaintCell(*map, cell, src->LineColor);
        }
    }
}

}  // namespace quenrel

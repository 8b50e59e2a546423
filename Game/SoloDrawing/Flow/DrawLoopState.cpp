/*
 * Runs a drawing from the hand-over until it is saved. Enter checks the payload, wires up HUD and
 * session, and only then starts the easel. When the session reports the end, a coroutine stops the
 * input, rearranges pixel cells, closes the HUD, takes a snapshot, saves it, and passes the result
 * to DrawCompleteState. A confirmed leave goes to GroupPreviewState instead, and Exit releases the
 * drawing on either way out.
 */
#include "Game/SoloDrawing/Flow/DrawLoopState.h"

#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Saving/FinishedDrawing.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Controls/DrawingControls.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/SoloDrawing/Result/ResultLayout.h"

namespace quenrel {

namespace {

// Built in advance and given to SaveAsync. The fixed key makes all failed saves count as the same
// banner.
AppNotification SaveFailedBanner() {
    return {
        .DedupKey = "save_failed",
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Common::SaveFailed,
        .TitleFallback = "Couldn't save drawing",
    };
}

}  // namespace

void DrawLoopState::Enter(DrawLoopPayload payload) {
    const CancelToken left = _visit.Enter();
    _completionInProgress = false;
    _drawing = std::move(payload);
    // Also catches a payload from DrawBootstrapState whose camera or session could not be had.
    if (!_drawing.Context.Item || !_drawing.GuidedDrawing || !_drawing.Hud) {
        LogError("[DrawLoopState] Enter got invalid payload");
        _stateMachine->Enter<GroupPreviewState>();
        return;
    }
    ConfigureHud(left);
    // Before Start, so no event of the session can be missed.
    SubscribeGuidedDrawing();
    _analyticsService->LogDrawingStarted(_drawing.Context.DrawingId());
    _drawing.Start();
}

void DrawLoopState::Exit() {
    _visit.Exit();
    // Empties the member before the release, so the next visit starts with a blank payload.
    std::exchange(_drawing, {}).Release(*_drawingFactory);
}

void DrawLoopState::ConfigureHud(CancelToken left) {
    DrawHUD& hud = *_drawing.Hud;
    // A drawer that implements the provider brings its own width settings; any other gets the
    // fixed ones.
    const auto* widths = dynamic_cast<const IBrushWidthModeProvider*>(_drawing.LineDrawer);
    hud.ConfigureLineWidthBar(widths ? widths->GetLineWidthUiConfig() : LineWidthUiConfig{0.01f, 0.3f, false});
    auto& controls = hud.GetNode().Add<DrawingControls>();
    controls.Construct(hud, _drawing, _dialogService, _brushHudService, std::move(left));
    controls.LeaveConfirmed.Subscribe(this, [this] { _stateMachine->Enter<GroupPreviewState>(); });
}

void DrawLoopState::SubscribeGuidedDrawing() {
    GuidedDrawingSession& session = *_drawing.GuidedDrawing;
    // Copied into the handlers, so they do not depend on _drawing.
    const std::string id = _drawing.Context.DrawingId();
    session.UndoPerformed.Subscribe(this, [this, id](int step) { _analyticsService->LogUndo(id, step); });
    session.StepCompleted.Subscribe(this, [this, id](int step) { _analyticsService->LogStepCompleted(id, step); });
    session.DrawCompleted.Subscribe(this, &DrawLoopState::OnDrawCompleted);
}

// --- the end ------------------------------------------------------------------------------------------------------

void DrawLoopState::OnDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& completedSteps) {
    // The exchange returns the old value: the first call gets false and goes on, a repeated one
    // gets true and returns. Enter resets it.
    if (std::exchange(_completionInProgress, true)) return;
    RunSafe(OnDrawCompletedAsync(lines, accuracy, completedSteps), "[DrawLoopState] Completing the drawing failed");
}

// Takes its arguments by value: the event passes references, which need not outlive the first
// wait.
Task<> DrawLoopState::OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps) {
    const CancelToken left = _visit.Token();
    // Read first, so saving and the closing HUD add nothing to the drawing time.
    const double duration = _drawing.SecondsSinceStart();
    _drawing.Stop();  // a stroke from now on would be in no file, and the picture is taken soon
    // Must come before the snapshot call, which moves completedSteps away.
    HangCellsBelowTheirSteps(completedSteps);
    CloseHudAndResetCamera(lines);
    std::optional<DrawingData> snapshot = co_await _finishedDrawingService->TakeSnapshotAsync(
        std::move(completedSteps), _drawing.FinalAnimationPlan, _drawing.Neon, TouchType::Unknown, left);
    // Copies lines, because the payload for DrawCompleteState still needs them.
    co_await _finishedDrawingService->SaveAsync(
        {_drawing.Context.DrawingId(), std::move(snapshot), lines, duration, accuracy}, SaveFailedBanner(), left);
    while (_drawing.Hud) {  // its tools are still on their way out
        left.ThrowIfCancelled();
        co_await NextFrame{};
    }
    // Needed after the loop too: Exit empties _drawing and with it the Hud, which ends the loop
    // just as a closed HUD does.
    left.ThrowIfCancelled();
    _stateMachine->Enter<DrawCompleteState>(
        DrawCompletePayload{std::move(lines), _drawing.Context, duration, accuracy, _drawing.DrawnStepsContainer,
                            _drawing.FinalAnimationPlan, _drawing.InitialCameraSize});
}

// Pixels are painted into a grid. To come alive they hang below their steps, like all other strokes.
void DrawLoopState::HangCellsBelowTheirSteps(const std::vector<Step*>& completedSteps) {
    for (const Step* step : completedSteps) {
        for (const LineData& line : step->Lines) {
            TileMap* cells = line.DrawnLine->AsTileLine().first;
            const Grid* grid = cells ? cells->GetNode().GetAbove<Grid>() : nullptr;
            // Strokes that are not tile lines have no cells and are skipped.
            if (!grid) continue;
            // The container goes below the grid first, then the cells below the container, so the
            // cells still have their grid above them after the move.
            _drawing.DrawnStepsContainer->GetNode().SetParent(&grid->GetNode());
            cells->GetNode().SetParent(_drawing.DrawnStepsContainer->GetOrCreateStepRoot(step->StepIndex));
        }
    }
}

void DrawLoopState::CloseHudAndResetCamera(const Lines& lines) {
    const float usualSize = _drawing.InitialCameraSize;
    // DrawCompleteHUD::Init works out the picture from the same lines and the same initial size,
    // so the camera and the result layout agree.
    _drawing.GlideBack(ResultLayout::CameraSizeFor(ResultLayout::PictureOf(lines, usualSize), usualSize));
    // It still glides, but nobody moves the result.
    if (_drawing.CameraController) _drawing.CameraController->SetEnabled(false);
    // Locked before it closes, so its tools take no more input on their way out.
    _drawing.Hud->Lock();
    _drawing.Hud->Close();
}

}  // namespace quenrel

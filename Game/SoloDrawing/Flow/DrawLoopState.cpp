#include "Game/SoloDrawing/Flow/DrawLoopState.h"

#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Brushes/IBrushHudService.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSnapshotService.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/SoloDrawing/Controls/ColorPickerDialog.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/SoloDrawing/Result/ResultLayout.h"

namespace quenrel {

namespace {
constexpr float kCameraGlide = 1;  // seconds
}

void DrawLoopState::Enter(DrawLoopPayload payload) {
    _visit.Enter();
    _completionInProgress = false;
    _eyedropperPreviewColor.reset();
    _drawing = std::move(payload);
    if (!_drawing.Context.Item || !_drawing.GuidedDrawing || !_drawing.Hud) {
        LogError("[DrawLoopState] Enter got invalid payload");
        _stateMachine->Enter<GroupPreviewState>();
        return;
    }
    _drawing.InputRouter->StartInput();
    ConfigureHud();
    SubscribeHudInput();
    BindGuidedDrawingToHud();
    _analyticsService->LogDrawingStarted(_drawing.Context.DrawingId());
    _drawing.GuidedDrawing->BeginSession();
}

void DrawLoopState::Exit() {
    _visit.Exit();
    CleanupOwnedObjects();
    _drawing = {};
}

// What is not handed on to the result: strokes, drawer and camera stay in the scene until that goes.
void DrawLoopState::CleanupOwnedObjects() {
    if (_drawing.Hud) _drawing.Hud->UnsubscribeAll(this);
    if (_drawing.LineDrawer) std::exchange(_drawing.LineDrawer, nullptr)->Deactivate();
    _drawingFactory->ReleaseGuidedDrawingSession(_drawing.GuidedDrawing.Get());
    if (_drawing.InputRouter) _drawing.InputRouter->DisposeRouter();
}

// --- the tools ----------------------------------------------------------------------------------------------------

bool DrawLoopState::IsBrushDropdownAllowed() const {
    const auto* widths = dynamic_cast<const IBrushWidthModeProvider*>(_drawing.LineDrawer);
    return !_drawing.Context.Neon() && widths && widths->WidthMode() == BrushWidthMode::ContinuousWorld;
}

void DrawLoopState::ConfigureHud() {
    DrawHUD& hud = *_drawing.Hud;
    hud.BindInputRouter(_drawing.InputRouter.Get());
    const auto* widths = dynamic_cast<const IBrushWidthModeProvider*>(_drawing.LineDrawer);
    hud.ConfigureLineWidthBar(widths ? widths->GetLineWidthUiConfig() : LineWidthUiConfig{0.01f, 0.3f, false});
    hud.ConfigureBrushDropdown(IsBrushDropdownAllowed(),
                               _drawing.Context.Neon() ? LineDrawnType::NeonLine : LineDrawnType::Fill,
                               _brushHudService);
}

void DrawLoopState::SubscribeHudInput() {
    DrawHUD& hud = *_drawing.Hud;
    hud.MenuButtonClick.Subscribe(this, &DrawLoopState::OnMenuButtonClick);
    hud.NextButtonClick.Subscribe(this, [this] { _drawing.GuidedDrawing->TryMoveToNextStep(); });
    hud.BackButtonClick.Subscribe(this, [this] { _drawing.GuidedDrawing->UndoLastDrawnLine(); });
    hud.LineWidthChanged.Subscribe(this, [this](float value) { _drawing.GuidedDrawing->UpdateLineWidth(value); });
    hud.ColorPickerRequested.Subscribe(this, &DrawLoopState::OnColorPickerRequested);
    hud.BrushSelected.Subscribe(this, &DrawLoopState::OnBrushSelected);

    const auto forget = [this](Vec2) { _eyedropperPreviewColor.reset(); };
    hud.EyedropperDragStarted.Subscribe(this, [this, forget](Vec2 at) { forget(at), OnEyedropperDragged(at); });
    hud.EyedropperDragged.Subscribe(this, &DrawLoopState::OnEyedropperDragged);
    hud.EyedropperCancelled.Subscribe(this, forget);
    hud.EyedropperApplied.Subscribe(this, &DrawLoopState::OnEyedropperApplied);
}

void DrawLoopState::BindGuidedDrawingToHud() {
    GuidedDrawingSession& session = *_drawing.GuidedDrawing;
    DrawHUD* hud = _drawing.Hud.Get();
    session.DrawingProgressUpdated.Subscribe(hud, &DrawHUD::UpdateDrawingProgress);
    session.StepCoverageErrorUpdated.Subscribe(hud, &DrawHUD::UpdateCoverageError);
    session.LineWidthUpdated.Subscribe(hud, &DrawHUD::UpdateLineWidth);
    session.LineColorUpdated.Subscribe(hud, &DrawHUD::UpdateLineColor);
    session.BrushLineTypeUpdated.Subscribe(hud, &DrawHUD::UpdateSelectedBrush);
    session.StepProgressUpdated.Subscribe(this, [this](float) {
        const bool isLast = _drawing.GuidedDrawing->StepManager()->IsLastStep();
        isLast ? _drawing.Hud->SetFinishButton() : _drawing.Hud->SetNextButton();
    });
    session.UndoPerformed.Subscribe(this, [this](int step) {
        _analyticsService->LogUndo(_drawing.Context.DrawingId(), step);
        // The session tells of progress, not of the way back.
        const int last = _drawing.GuidedDrawing->StepManager()->TotalSteps() - 1;
        _drawing.Hud->UpdateDrawingProgress(static_cast<float>(step) / static_cast<float>(std::max(last, 1)));
    });
    session.StepCompleted.Subscribe(
        this, [this](int step) { _analyticsService->LogStepCompleted(_drawing.Context.DrawingId(), step); });
    session.DrawCompleted.Subscribe(this, &DrawLoopState::OnDrawCompleted);
    hud->SetStepCount(session.StepManager()->TotalSteps());
}

void DrawLoopState::OnMenuButtonClick() {
    const auto leave = [this, left = _visit.Token()] {
        if (!left.IsCancelled()) _stateMachine->Enter<GroupPreviewState>();
    };
    auto* dialog = dynamic_cast<ExitDrawingDialog*>(_dialogService->ShowDialog(Dialogs::ExitDrawingDialog));
    dialog ? dialog->Init(leave) : leave();
}

void DrawLoopState::OnBrushSelected(LineDrawnType type) {
    if (!IsBrushDropdownAllowed() || !LineDrawnTypeUtility::IsSelectableInStepDrawing(type)) return;
    if (LineDrawnTypeUtility::IsClassicFallback(type)) {
        _drawing.GuidedDrawing->ClearBrushOverrideForCurrentStep();
    } else {
        _drawing.GuidedDrawing->UpdateBrushForStepDrawing(type);
    }
}

// --- colours ------------------------------------------------------------------------------------------------------

void DrawLoopState::UseColor(Color color) {
    _drawing.GuidedDrawing->UpdateLineColor(color);
    _drawing.Hud->UpdateLineColor(color);
}

void DrawLoopState::OnColorPickerRequested(Color color) {
    auto* dialog = dynamic_cast<ColorPickerDialog*>(_dialogService->ShowDialog(Dialogs::ColorPickerDialog));
    if (!dialog) return;
    dialog->Init(
        color,
        [this, left = _visit.Token()](Color chosen) {
            if (!left.IsCancelled()) UseColor(chosen);
        },
        nullptr);
}

void DrawLoopState::OnEyedropperDragged(Vec2 screenPosition) {
    _drawing.Hud->RequestScreenColorSample(screenPosition, [this](bool success, Color color) {
        if (!success || !_drawing.Hud) return;
        _eyedropperPreviewColor = color.WithAlpha(1);
        _drawing.Hud->PreviewEyedropperColor(*_eyedropperPreviewColor);
    });
}

void DrawLoopState::OnEyedropperApplied(Vec2 screenPosition) {
    _drawing.Hud->RequestScreenColorSample(screenPosition, [this](bool success, Color color) {
        if (success) _eyedropperPreviewColor = color.WithAlpha(1);
        if (_eyedropperPreviewColor && _drawing.Hud) UseColor(*_eyedropperPreviewColor);
        _eyedropperPreviewColor.reset();
    });
}

// --- the end ------------------------------------------------------------------------------------------------------

void DrawLoopState::OnDrawCompleted(const Lines& lines, float accuracy, const std::vector<Step*>& completedSteps) {
    if (std::exchange(_completionInProgress, true)) return;
    RunSafe(OnDrawCompletedAsync(lines, accuracy, completedSteps), "[DrawLoopState] Completing the drawing failed");
}

Task<> DrawLoopState::OnDrawCompletedAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps) {
    const CancelToken left = _visit.Token();
    const double duration = Time::RealNow() - _drawing.StartTime;
    // A stroke from now on would be in no file, and the picture is taken soon: what is still coming up is there now.
    _drawing.InputRouter->StopInput();
    std::exchange(_drawing.LineDrawer, nullptr)->Deactivate();
    HangCellsBelowTheirSteps(completedSteps);
    CloseHudAndResetCamera(lines);
    co_await SaveDrawingIfNeededAsync(lines, accuracy, std::move(completedSteps), duration, left);
    while (_drawing.Hud) {  // its tools are still on their way out
        left.ThrowIfCancelled();
        co_await NextFrame{};
    }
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
            if (!grid) continue;
            _drawing.DrawnStepsContainer->GetNode().SetParent(&grid->GetNode());
            cells->GetNode().SetParent(_drawing.DrawnStepsContainer->GetOrCreateStepRoot(step->StepIndex));
        }
    }
}

void DrawLoopState::CloseHudAndResetCamera(const Lines& lines) {
    const Vec2 screen = Rectangle::Of(_drawing.Hud->GetNode())->Size();
    _drawing.InitialCameraSize = ResultLayout::CameraSizeFor(BoundsOf(lines), _drawing.InitialCameraSize, screen);
    if (_drawing.CameraController) {
        _drawing.CameraController->MoveToPosition(_drawing.InitialCameraPosition, _drawing.InitialCameraSize,
                                                  kCameraGlide);
        _drawing.CameraController->SetEnabled(false);  // it still glides, but nobody moves the result
    }
    _drawing.Hud->Lock();
    _drawing.Hud->Close();
}

Task<> DrawLoopState::SaveDrawingIfNeededAsync(Lines lines, float accuracy, std::vector<Step*> completedSteps,
                                               double duration, CancelToken ct) {
    if (lines.empty()) {
        LogInfo("[DrawLoopState] No lines drawn, skip save.");
        co_return;
    }
    bool isSaved = false;
    try {
        DrawingData data = co_await _drawingSnapshotService->BuildSnapshotAsync(std::move(completedSteps), ct);
        ct.ThrowIfCancelled();
        if (data.Lines.empty()) {
            LogWarning("[DrawLoopState] Snapshot is empty, skip save.");
            co_return;
        }
        data.FinalAnimationPlan = _drawing.FinalAnimationPlan;
        isSaved = co_await _drawingSaveService->SaveDrawingAsync(_drawing.Context.DrawingId(), std::move(data), lines,
                                                                 SavedDuration::OfSeconds(duration), accuracy,
                                                                 _drawing.Context.Neon(), ct);
    } catch (const Cancelled&) {
        throw;
    } catch (...) {
        LogException("[DrawLoopState] Error building/saving drawing");
    }
    if (isSaved) co_return;
    _appNotificationService->Enqueue({
        .DedupKey = "save_failed",
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Common::SaveFailed,
        .TitleFallback = "Couldn't save drawing",
    });
}

}  // namespace quenrel

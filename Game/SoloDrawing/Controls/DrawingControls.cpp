/*
 * Carries the HUD's events to the guided drawing session and the session's updates back to the
 * HUD. Construct stores what the handlers need and then subscribes both ways; without a session
 * only the HUD's side is bound. Handlers that would change the drawing ask IsDrawing first, and
 * those answered later, by a dialog or a colour sample, ask again when the answer comes. An
 * eyedropper colour stays in _eyedropperPreviewColor until the drop hands it to the session.
 */
#include "Game/SoloDrawing/Controls/DrawingControls.h"

#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/SoloDrawing/Controls/ColorPickerDialog.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Controls/ExitDrawingDialog.h"
#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

void DrawingControls::Construct(DrawHUD& hud, const Easel& easel, IDialogService* dialogService,
                                IBrushHudService* brushHudService, CancelToken left) {
    _hud = hud;
    _session = easel.GuidedDrawing;
    _dialogService = dialogService;
    _left = std::move(left);
    _isBrushDropdownAllowed = easel.IsBrushDropdownAllowed();
    hud.BindInputRouter(easel.InputRouter.Get());
    // Chosen before the session is bound, so a BrushLineTypeUpdated from it can still replace this
    // first selection.
    hud.ConfigureBrushDropdown(_isBrushDropdownAllowed, easel.Neon ? LineDrawnType::NeonLine : LineDrawnType::Fill,
                               brushHudService);
    SubscribeHudInput();
    if (_session) BindGuidedDrawingToHud();  // without one, the menu still leads away
}

// Not yet during a countdown, and no more after the last step.
bool DrawingControls::IsDrawing() const { return !_left.IsCancelled() && _session && _session->CanNavigateSteps(); }

void DrawingControls::SubscribeHudInput() {
    DrawHUD& hud = *_hud;
    hud.MenuButtonClick.Subscribe(this, &DrawingControls::OnMenuButtonClick);
    hud.NextButtonClick.Subscribe(this, [this] {
        if (IsDrawing()) _session->TryMoveToNextStep();
    });
    hud.BackButtonClick.Subscribe(this, [this] {
        // Raised only if the session really took a line back.
        if (IsDrawing() && _session->UndoLastDrawnLine()) LineUndone.Raise();
    });
    hud.LineWidthChanged.Subscribe(this, [this](float value) {
        if (IsDrawing()) _session->UpdateLineWidth(value);
    });
    hud.ColorPickerRequested.Subscribe(this, &DrawingControls::OnColorPickerRequested);
    hud.BrushSelected.Subscribe(this, &DrawingControls::OnBrushSelected);

    const auto forget = [this](Vec2) { _eyedropperPreviewColor.reset(); };
    // Forgets first, so a colour from an earlier drag can't be applied in this one. The start is
    // then sampled like any other point, so even a drag that hardly moves can have a colour.
    hud.EyedropperDragStarted.Subscribe(this, [this, forget](Vec2 at) { forget(at), OnEyedropperDragged(at); });
    hud.EyedropperDragged.Subscribe(this, &DrawingControls::OnEyedropperDragged);
    hud.EyedropperCancelled.Subscribe(this, forget);
    hud.EyedropperApplied.Subscribe(this, &DrawingControls::OnEyedropperApplied);
}

void DrawingControls::BindGuidedDrawingToHud() {
    GuidedDrawingSession& session = *_session;
    DrawHUD* hud = _hud.Get();
    // Subscribed in the HUD's name, since these go straight to its methods; the ones that need the
    // step manager go through this class.
    session.DrawingProgressUpdated.Subscribe(hud, &DrawHUD::UpdateDrawingProgress);
    session.StepCoverageErrorUpdated.Subscribe(hud, &DrawHUD::UpdateCoverageError);
    session.LineWidthUpdated.Subscribe(hud, &DrawHUD::UpdateLineWidth);
    session.LineColorUpdated.Subscribe(hud, &DrawHUD::UpdateLineColor);
    session.BrushLineTypeUpdated.Subscribe(hud, &DrawHUD::UpdateSelectedBrush);
    session.StepProgressUpdated.Subscribe(this, [this](float) {
        // Decided anew on each update, so the button can also turn back from finish to next.
        _session->StepManager()->IsLastStep() ? _hud->SetFinishButton() : _hud->SetNextButton();
    });
    // The session tells of progress, not of the way back.
    session.UndoPerformed.Subscribe(this, [this](int step) {
        const int last = _session->StepManager()->TotalSteps() - 1;
        // With 5 steps, undoing to step 2 gives 2 / 4 = 0.5. With a single step, max keeps the
        // divisor at 1 instead of 0.
        _hud->UpdateDrawingProgress(static_cast<float>(step) / static_cast<float>(std::max(last, 1)));
    });
    hud->SetStepCount(session.StepManager()->TotalSteps());
}

void DrawingControls::OnMenuButtonClick() {
    if (_left.IsCancelled()) return;
    // The answer comes later, when this component may be gone or the drawing already left, so both
    // are checked again before the event.
    ExitDrawingDialog::Ask(*_dialogService, [self = Ref(this)] {
        if (self && !self->_left.IsCancelled()) self->LeaveConfirmed.Raise();
    });
}

void DrawingControls::OnBrushSelected(LineDrawnType type) {
    if (!IsDrawing() || !_isBrushDropdownAllowed || !LineDrawnTypeUtility::IsSelectableInStepDrawing(type)) return;
    if (LineDrawnTypeUtility::IsClassicFallback(type)) {
        // The classic type isn't set as a brush of its own; it takes the override off the current
        // step.
        _session->ClearBrushOverrideForCurrentStep();
    } else {
        _session->UpdateBrushForStepDrawing(type);
    }
}

// --- colours ------------------------------------------------------------------------------------------------------

void DrawingControls::UseColor(Color color) {
    // Asked here as well, because the drawing may have ended while the dialog was open or the
    // sample was pending.
    if (!IsDrawing()) return;
    _session->UpdateLineColor(color);
    _hud->UpdateLineColor(color);
}

void DrawingControls::OnColorPickerRequested(Color color) {
    if (!IsDrawing()) return;
    // The dialog may outlast this component, so the callback holds a Ref and tests it.
    const auto apply = [self = Ref(this)](Color chosen) {
        if (self) self->UseColor(chosen);
    };
    auto* dialog = dynamic_cast<ColorPickerDialog*>(_dialogService->ShowDialog(Dialogs::ColorPickerDialog));
    if (!dialog) return;
    dialog->Init(color, apply, nullptr);
    // If the colour is still the one the step began with, the player hasn't chosen it. This comes
    // after Init because a colour set on the picker clears the flag.
    if (color == _session->StepManager()->CurrentStep()->FirstColor) dialog->BrightenFirstPick();
}

// The samples are taken by the HUD, so none arrives after this is gone.
void DrawingControls::OnEyedropperDragged(Vec2 screenPosition) {
    _hud->RequestScreenColorSample(screenPosition, [this](bool success, Color color) {
        // The sample is answered at the end of the frame, so whether one is still drawing is asked
        // now and not when it was requested.
        if (!success || !IsDrawing()) return;
        _eyedropperPreviewColor = color.WithAlpha(1);
        _hud->PreviewEyedropperColor(*_eyedropperPreviewColor);
    });
}

void DrawingControls::OnEyedropperApplied(Vec2 screenPosition) {
    // Samples once more where the tip was dropped, which also replaces a request still pending
    // from the drag. If that fails, the last preview of this drag is used, and with no preview
    // either, the colour stays as it is.
    _hud->RequestScreenColorSample(screenPosition, [this](bool success, Color color) {
        if (success) _eyedropperPreviewColor = color.WithAlpha(1);
        if (_eyedropperPreviewColor) UseColor(*_eyedropperPreviewColor);
        _eyedropperPreviewColor.reset();
    });
}

}  // namespace quenrel

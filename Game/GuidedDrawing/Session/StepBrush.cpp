/*
 * Decides which line type a step is drawn with and hands matching settings to the drawer. A choice
 * made during a stroke waits in _pending until ChoosePending tries it again, and one that is
 * accepted overrides the step's type until it is forgotten or replaced.
 */
#include "Game/GuidedDrawing/Session/StepBrush.h"

#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/GuidedDrawing/Session/Step.h"

namespace quenrel {

bool StepBrush::Choose(const Step& step, LineDrawnType lineType) {
    // The lock is asked first, so a locked step never adds a pending choice.
    if (IsLocked(step)) return false;
    if (IsDrawing()) {
        _pending = lineType;
        return false;
    }
    // Clearing both first is what makes a classic type lead back: _chosen stays empty and
    // LineTypeFor returns the step's type.
    Forget();
    if (LineDrawnTypeUtility::IsBrushOverride(lineType)) _chosen = lineType;
    return true;
}

bool StepBrush::ChoosePending(const Step& step) {
    // _pending is emptied before Choose runs. If a stroke is still active, Choose stores it again;
    // on a locked step it is dropped.
    return _pending && Choose(step, *std::exchange(_pending, std::nullopt));
}

void StepBrush::Forget() {
    _chosen.reset();
    _pending.reset();
}

// The drawer writes the player's changes into its settings, so it gets an object of its own.
void StepBrush::GiveToDrawer(const Step& step) const {
    _drawer->ApplySettings(SettingsFor(step), step.StepIndex);
    // The next stroke goes above those there: with three strokes, step 2 gives 200 + 3 + 1 = 204,
    // the same as ShowLines would.
    _drawer->SetSortingOrder(step.BaseSortingOrder + static_cast<int>(step.Lines.size()) + 1);
}

std::shared_ptr<LineRuntimeSettings> StepBrush::SettingsFor(const Step& step) const {
    // The step must have a host here, as the hint's colour and width come from it.
    const HintSettings& hint = step.StepHost->settings;
    std::shared_ptr<LineRuntimeSettings> settings =
        _lineTypes->CreateRuntime(LineTypeFor(step), hint.color, hint.GetBrushWidth(WidthMode()), step.AnimationType);
    settings->sortingLayerName = step.SortingLayerName();
    return settings;
}

LineDrawnType StepBrush::LineTypeFor(const Step& step) const {
    // A locked step only passes over the choice; it holds again on the next unlocked step.
    return _chosen && !IsLocked(step) ? *_chosen : step.Type;
}

bool StepBrush::IsLocked(const Step& step) const {
    return WidthMode() == BrushWidthMode::PixelDiscrete || LineDrawnTypeUtility::IsSpecialLockedMode(step.Type);
}

BrushWidthMode StepBrush::WidthMode() const {
    // The cast gives null for a missing drawer as well as for one without this interface.
    const auto* provider = dynamic_cast<IBrushWidthModeProvider*>(_drawer);
    return provider ? provider->WidthMode() : BrushWidthMode::ContinuousWorld;
}

bool StepBrush::IsDrawing() const {
    const auto* provider = dynamic_cast<IStrokeActivityProvider*>(_drawer);
    return provider && provider->IsStrokeActive();
}

}  // namespace quenrel

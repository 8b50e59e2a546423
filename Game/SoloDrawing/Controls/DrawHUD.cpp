/*
 * Turns taps and drags on the drawing tools into events, and shows the width, colour, brush and
 * progress it is told. Construct should run before the overlay is shown, since its text is set
 * through the applier. The line's colour is kept twice: the committed one, and a preview that
 * follows the eyedropper until the drop settles both. Once Close has set _isClosing, the updates
 * of bars, brush and colour return early, while the tools move out together and the node is then
 * destroyed.
 */
#include "Game/SoloDrawing/Controls/DrawHUD.h"

#include "Engine/Platform/FrameLoop.h"
#include "Engine/UI/Motion.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

namespace {

constexpr float kProgressSeconds = 0.5f;
constexpr float kHandleScaleSeconds = 0.2f;
constexpr float kPreviewSeconds = 0.05f, kDropSeconds = 0.15f;
constexpr float kFadeSeconds = 0.22f;
constexpr float kLeaveSeconds = 0.3f, kLeaveWay = 200;

void MoveBar(const Ref<Slider>& bar, float value) {
    if (!bar) return;
    // Ends the motion under way, so that two tweens don't pull at the same bar when updates come
    // quickly.
    KillTweens(bar.Get());
    ValueTo(*bar, value, kProgressSeconds);
}

}  // namespace

void DrawHUD::OnCreated() {
    if (_menuButton) _menuButton->Clicked.Subscribe(this, [this] { MenuButtonClick.Raise(); });
    if (_nextButton) {
        _nextButton->Clicked.Subscribe(this, [this] { NextButtonClick.Raise(); });
        // ShowNextButton overwrites the button's paint and icon, so the ones it starts with are
        // remembered here for the way back from the last step.
        if (const Card* card = _nextButton->GetNode().Get<Card>()) _nextButtonPaint = card->paint;
    }
    if (_imageArrow) _nextButtonIcon = _imageArrow->GetSprite();
    if (_backButton) _backButton->Clicked.Subscribe(this, [this] { BackButtonClick.Raise(); });
    if (_openColorPickerButton) {
        _openColorPickerButton->Clicked.Subscribe(this, [this] { ColorPickerRequested.Raise(_committedLineColor); });
    }
    if (_lineWidthBar) _lineWidthBar->Changed.Subscribe(this, &DrawHUD::OnLineWidthBarChanged);
    // Until the first UpdateLineColor, the handle's own paint counts as the line's colour.
    if (_handleImage) _committedLineColor = _previewLineColor = _handleImage->paint.WithAlpha(1);
    if (_brushPreviewButton) {
        _brushPreviewButton->Clicked.Subscribe(this, [this] {
            if (_brushDropdownPanel) _brushDropdownPanel->Toggle();
        });
    }
    if (_eyedropperDragHandle) {
        _eyedropperDragHandle->DragStarted.Subscribe(this, &DrawHUD::OnEyedropperDragStarted);
        _eyedropperDragHandle->Dragged.Subscribe(this, [this](Vec2 at) { EyedropperDragged.Raise(at); });
        _eyedropperDragHandle->DragEnded.Subscribe(this, &DrawHUD::OnEyedropperDragEnded);
    }
}

void DrawHUD::Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier) {
    _localizationService = localizationService;
    _localizedTextApplier = localizedTextApplier;
}

void DrawHUD::BindInputRouter(InputRouter* inputRouter) {
    if (!_nextButton) return;
    _nextButton->Construct(
        [router = Ref<InputRouter>(inputRouter)] {
            return router && router->DrawingInputMode() == DrawingInputMode::StylusPreferred;
        },
        [router = Ref<InputRouter>(inputRouter)] { return router && router->IsStylusDrawing(); });
}

// --- how far the drawing is ---------------------------------------------------------------------------------------

void DrawHUD::SetStepCount(int count) {
    if (_stepDots) _stepDots->count = count;
}

void DrawHUD::UpdateDrawingProgress(float progress) {
    if (!_isClosing) MoveBar(_progressBar, progress);
}

void DrawHUD::UpdateCoverageError(float coverage, float error) {
    if (_isClosing) return;
    MoveBar(_coverageFill, coverage);
    MoveBar(_errorFill, error);
}

void DrawHUD::ShowNextButton(bool finishes) {
    if (_imageArrow) {
        _imageArrow->SetSprite(finishes ? _finishButtonIcon : _nextButtonIcon);
        // Only the arrow for the next step follows the reading direction; the finish icon does
        // not.
        _imageArrow->followsReading = !finishes;
    }
    const Color paint = finishes ? _finishButtonPaint : _nextButtonPaint;
    if (Card* card = _nextButton ? _nextButton->GetNode().Get<Card>() : nullptr) card->paint = paint;
}

// --- width --------------------------------------------------------------------------------------------------------

void DrawHUD::ConfigureLineWidthBar(const LineWidthUiConfig& config) {
    if (!_lineWidthBar) return;
    _lineWidthBar->SetWholeNumbers(config.WholeNumbers);
    _lineWidthBar->SetRange(config.Min, config.Max);
    // After SetRange, because the scale is worked out from the new maximum.
    ShowHandleScale(_lineWidthBar->Value());
}

void DrawHUD::OnLineWidthBarChanged(float value) {
    // While _lineWidthTween runs, the bar moves by itself. Passing those values on would report
    // them as the player's and send them back to where they came from.
    if (_isClosing || _lineWidthTween.IsRunning()) return;
    LineWidthChanged.Raise(value);
    ShowHandleScale(value);
}

void DrawHUD::UpdateLineWidth(float value) {
    if (_isClosing || !_lineWidthBar) return;
    // Clamped before use, so that the bar and the handle head for the same reachable value.
    value = std::clamp(value, _lineWidthBar->Min(), _lineWidthBar->Max());
    _lineWidthTween.Kill();
    _lineWidthTween = ValueTo(*_lineWidthBar, value, kProgressSeconds);
    ShowHandleScale(value);
}

void DrawHUD::ShowHandleScale(float value) {
    if (!_handleDot || !_lineWidthBar) return;
    KillTweens(_handleDot.Get());
    // A share of the maximum, not of the range: with a maximum of 20 and the default scales, a
    // width of 5 gives 0.7 and 10 gives 1.
    const float scale = Lerp(_minHandleScale, _maxHandleScale, Clamp01(value / _lineWidthBar->Max()));
    ScaleTo(*_handleDot, scale, kHandleScaleSeconds);
}

// --- brush --------------------------------------------------------------------------------------------------------

void DrawHUD::ConfigureBrushDropdown(bool visible, LineDrawnType selectedLineType, IBrushHudService* service) {
    // Kept and loaded even when the dropdown is hidden, since UpdateSelectedBrush still looks
    // brushes up in it.
    _brushHudService = service;
    if (service) service->Load();
    if (_brushPreviewButton) _brushPreviewButton->SetVisible(visible);
    if (!_brushDropdownPanel) return;
    if (!visible) return _brushDropdownPanel->CloseInstant();
    _brushDropdownPanel->Construct(
        service, selectedLineType, [this](const BrushHudOptionSO* option) { OnBrushItemClicked(option); },
        _localizationService);
    if (_brushPreviewButton) _brushDropdownPanel->SetAnchor(Rectangle::Of(_brushPreviewButton->GetNode()));
    // After the panel's Construct, so the selection reaches a panel that has its service, and the
    // button gets its picture too.
    UpdateSelectedBrush(selectedLineType);
}

void DrawHUD::UpdateSelectedBrush(LineDrawnType lineType) {
    if (_isClosing) return;
    // Without a service or a matching option, the button shows the fallback name, and the panel is
    // still given the line type that was asked for.
    const BrushHudOptionSO* option = _brushHudService ? _brushHudService->Find(lineType) : nullptr;
    if (_brushPreviewButton && option) {
        _brushPreviewButton->SetBrush(option, _brushHudService->LoadPreview(option), _previewLineColor, false);
    } else if (_brushPreviewButton) {
        const std::string key = LocKeys::Content::Brush("fallback");
        _brushPreviewButton->SetFallback(_localizationService ? _localizationService->Get(key, "Brush") : "Brush",
                                         _previewLineColor, false);
    }
    if (_brushDropdownPanel) _brushDropdownPanel->SetSelected(option ? option->LineType() : lineType);
}

// An open tool is lilac.
void DrawHUD::OnLateUpdate() {
    // Asked on each late update, because the panel is toggled and closed from several places and
    // none of them has to tell the button.
    Card* card = _brushPreviewButton ? _brushPreviewButton->GetNode().Get<Card>() : nullptr;
    if (card && _brushDropdownPanel) card->chosen = _brushDropdownPanel->IsOpen();
}

void DrawHUD::OnBrushItemClicked(const BrushHudOptionSO* option) {
    // A brush that can't be used yet only raises its event; the selection stays and the panel is
    // left open.
    if (!option->IsSelectableInStepDrawing()) return BrushComingSoonClicked.Raise(option->LineType());
    UpdateSelectedBrush(option->LineType());
    BrushSelected.Raise(option->LineType());
    _brushDropdownPanel->Close();
}

// --- colour -------------------------------------------------------------------------------------------------------

void DrawHUD::ShowLineColor(Color color, float handleSeconds) {
    if (_handleImage) {
        // Eyedropper samples may come faster than a fade lasts. Each one ends the fade before it
        // and starts from the paint reached so far, so the colour doesn't jump.
        KillTweens(_handleImage.Get());
        Animate<Color>(
            handleSeconds, [card = _handleImage](Color paint) { card->paint = paint; }, _handleImage->paint, color)
            .BoundTo(_handleImage->GetNode())
            .Target(_handleImage.Get());
    }
    if (_brushPreviewButton) _brushPreviewButton->SetBrushColor(color, false);
}

void DrawHUD::UpdateLineColor(Color color) {
    if (_isClosing) return;
    // Both colours are set, so an update from outside also replaces what the eyedropper was
    // previewing.
    _committedLineColor = _previewLineColor = color.WithAlpha(1);
    ShowLineColor(_committedLineColor, _colorSeconds);
}

void DrawHUD::PreviewEyedropperColor(Color color) {
    // Samples are answered at the end of a frame, so one may arrive after the drop; it must not
    // repaint the handle then.
    if (_isClosing || !_eyedropperDragging) return;
    _previewLineColor = color.WithAlpha(1);
    ShowLineColor(_previewLineColor, kPreviewSeconds);
}

void DrawHUD::OnEyedropperDragStarted(Vec2 screenPosition) {
    _eyedropperStartScreenPosition = screenPosition;
    _eyedropperDragging = true;
    // If the drag ends before any sample is in, the preview is still the committed colour and the
    // drop changes nothing.
    _previewLineColor = _committedLineColor;
    EyedropperDragStarted.Raise(screenPosition);
}

bool DrawHUD::IsDroppedForNothing(Vec2 screenPosition) const {
    const auto isIn = [&](const Ref<Rectangle>& area) { return area && area->ContainsScreenPoint(screenPosition); };
    // Too short a drag counts as a change of mind: with the default of 80, a drop 50 to the side
    // and 60 down is about 78 away, and so cancelled. Either area cancels at any distance.
    return Distance(screenPosition, _eyedropperStartScreenPosition) <= _returnCancelDistance ||
           isIn(_eyedropperReturnArea) || isIn(_topPanelCancelArea);
}

void DrawHUD::OnEyedropperDragEnded(Vec2 screenPosition) {
    _eyedropperDragging = false;
    const bool isCancelled = IsDroppedForNothing(screenPosition);
    // An applied drop commits the preview; a cancelled one skips this, and the next line takes the
    // preview back. Either way both colours are equal afterwards.
    if (!isCancelled) _committedLineColor = _previewLineColor;
    _previewLineColor = _committedLineColor;
    ShowLineColor(_committedLineColor, kDropSeconds);
    (isCancelled ? EyedropperCancelled : EyedropperApplied).Raise(screenPosition);
}

void DrawHUD::RequestScreenColorSample(Vec2 screenPosition, std::function<void(bool, Color)> callback) {
    // Answered at once while closing, so the caller still hears back. A request replaced by a
    // newer one, in contrast, is dropped without its callback being called.
    if (_isClosing) return callback(false, kWhite);
    StopRoutine(_sample);
    _sample = StartRoutine(SampleScreenColor(screenPosition, std::move(callback)));
}

// The parameters are taken by value because the routine goes on after its caller has returned;
// references could dangle by then.
Routine DrawHUD::SampleScreenColor(Vec2 screenPosition, std::function<void(bool, Color)> callback) {
    co_await EndOfFrame{};
    const int x = RoundHalfEven(screenPosition.x), y = RoundHalfEven(screenPosition.y);
    // On a screen 1080 wide, columns 0 to 1079 can be read. A position of 1079.5 rounds to 1080
    // and is answered with false and white.
    const bool isOnScreen = x >= 0 && y >= 0 && x < Screen::Width() && y < Screen::Height();
    callback(isOnScreen, isOnScreen ? FrameLoop::ReadPixel(x, y).ToColor().WithAlpha(1) : kWhite);
}

// --- coming and going ---------------------------------------------------------------------------------------------

void DrawHUD::ShowBlockingOverlay(bool visible) {
    if (!_blockingOverlay) return;
    // A fade still under way would switch the node off when it completes, even if the overlay has
    // been shown again since.
    KillTweens(_blockingOverlay.Get());
    _blockingOverlay->catchesPointer = visible;
    if (visible) {
        _localizedTextApplier->Set(_blockingOverlayText.Get(), LocKeys::Common::Loading, "Loading…");
        _blockingOverlay->GetNode().SetActive(true);
        _blockingOverlay->alpha = 1;
    } else {  // one may draw while it fades
        FadeTo(*_blockingOverlay, 0, kFadeSeconds).OnComplete([overlay = _blockingOverlay] {
            overlay->GetNode().SetActive(false);
        });
    }
}

void DrawHUD::Lock() {
    if (_tools) _tools->interactable = false;
    // The drag handle is switched off on its own, besides the group.
    if (_eyedropperDragHandle) _eyedropperDragHandle->SetEnabled(false);
    if (_brushDropdownPanel) _brushDropdownPanel->Close();
    // A hold begun before the lock must not be completed under it.
    if (_nextButton) _nextButton->CancelHold();
}

void DrawHUD::Unlock() {
    if (_tools) _tools->interactable = true;
    if (_eyedropperDragHandle) _eyedropperDragHandle->SetEnabled(true);
}

// Picks the way out by which widget sits on the node: the progress bar moves along y, from 50 to
// 250 say, the width bar moves 200 the other way along x, the coverage and error bars fade, and
// whatever else is below the tools shrinks to nothing.
Tween DrawHUD::LeaveMotionOf(Node& tool) const {
    const auto is = [&](const Ref<Slider>& bar) { return bar && &bar->GetNode() == &tool; };
    Rectangle& place = *Rectangle::Of(tool);
    const Vec2 at = place.AnchoredPosition();
    if (is(_progressBar)) return MoveYTo(place, at.y + kLeaveWay, kLeaveSeconds).Ease(Easing::InBack);
    if (is(_lineWidthBar)) return MoveXTo(place, at.x - kLeaveWay, kLeaveSeconds).Ease(Easing::InBack);
    // The fade needs a Group on the node, so one is added for it.
    if (is(_coverageFill) || is(_errorFill)) return FadeTo(tool.Add<Group>(), 0, kLeaveSeconds);
    return ScaleTo(tool, 0, kLeaveSeconds).Ease(Easing::InBack);
}

void DrawHUD::Close() {
    // Sets the flag and reads the old one in a single step: a second call returns here, and the
    // updates are shut off before anything starts to leave.
    if (std::exchange(_isClosing, true)) return;
    if (_brushDropdownPanel) _brushDropdownPanel->CloseInstant();
    Tween leave = MakeSequence();
    // Called before the tools join, so a derived screen can put its own motions into the same
    // sequence and the node isn't destroyed until they are done.
    OnClosing(leave);
    if (_tools) {
        // Joined rather than appended, so the tools leave at the same time and not one after
        // another.
        for (Node* tool : _tools->GetNode().Children()) leave.Join(LeaveMotionOf(*tool));
    }
    leave.BoundTo(GetNode()).OnComplete([this] { GetNode().Destroy(); });
}

}  // namespace quenrel

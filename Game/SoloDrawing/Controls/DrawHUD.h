#pragma once

#include <functional>

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"
#include "Game/DrawScripts/Brushes/BrushDropdownPanelView.h"
#include "Game/DrawScripts/Brushes/BrushWidthMode.h"
#include "Game/Infrastructure/Localization/ILocalizedTextApplier.h"
#include "Game/SoloDrawing/Controls/BrushPreviewButtonView.h"
#include "Game/SoloDrawing/Controls/EyedropperDragHandle.h"
#include "Game/SoloDrawing/Controls/HoldToConfirmButton.h"
#include "Game/SoloDrawing/Controls/StepDots.h"

namespace quenrel {

class InputRouter;

// The tools around a drawing. They know nothing of it: taps and drags become events, and what changes is told to them.
// Any of the widgets may be missing.
//
// A screen with more on it extends this class, and lays its template over UI/Parts/DrawingTools. What it puts below
// "Tools" is locked and leaves with them.
class DrawHUD : public Component {
public:
    float _returnCancelDistance = 80;  // pixels of the screen
    float _minHandleScale = 0.4f, _maxHandleScale = 1.6f;
    float _colorSeconds = 0.25f;  // for the handle to take on a new colour
    FIELDS(_tools, _blockingOverlay, _blockingOverlayText, _menuButton, _nextButton, _backButton, _coverageFill,
           _errorFill, _progressBar, _stepDots, _lineWidthBar, _handleImage, _handleDot, _imageArrow, _finishButtonIcon,
           _finishButtonPaint, _openColorPickerButton, _eyedropperDragHandle, _eyedropperReturnArea,
           _topPanelCancelArea, _brushPreviewButton, _brushDropdownPanel, _returnCancelDistance, _minHandleScale,
           _maxHandleScale, _colorSeconds)

    Event<> MenuButtonClick, NextButtonClick, BackButtonClick;
    Event<float> LineWidthChanged;      // by the player
    Event<Color> ColorPickerRequested;  // with the present colour
    Event<Vec2> EyedropperDragStarted, EyedropperDragged, EyedropperCancelled, EyedropperApplied;  // where its tip is
    Event<LineDrawnType> BrushSelected, BrushComingSoonClicked;

    void Construct(ILocalizationService* localizationService, ILocalizedTextApplier* localizedTextApplier);
    void BindInputRouter(InputRouter* inputRouter);
    void ConfigureLineWidthBar(const LineWidthUiConfig& config);
    void ConfigureBrushDropdown(bool visible, LineDrawnType selectedLineType, IBrushHudService* service);

    void UpdateSelectedBrush(LineDrawnType lineType);
    void SetStepCount(int count);
    virtual void UpdateDrawingProgress(float progress);  // 0 at the first step, 1 at the last
    void UpdateCoverageError(float coverage, float error);
    void SetNextButton() { ShowNextButton(false); }
    void SetFinishButton() { ShowNextButton(true); }  // on the last step
    void UpdateLineWidth(float value);
    void UpdateLineColor(Color color);
    void PreviewEyedropperColor(Color color);
    // The colour that is seen there at the end of this frame. Asked again before that, only the last one is answered.
    void RequestScreenColorSample(Vec2 screenPosition, std::function<void(bool success, Color color)> callback);

    void ShowBlockingOverlay(bool visible);
    void Lock();
    void Unlock();
    void Close();  // the tools leave, and then the screen is gone

    void OnCreated() override;
    void OnLateUpdate() override;

protected:
    virtual void OnClosing(Tween& /*leave*/) {}  // joins in what else has to leave

    Ref<Button> _menuButton, _backButton, _openColorPickerButton;
    Ref<HoldToConfirmButton> _nextButton;
    Ref<Slider> _lineWidthBar;
    Ref<EyedropperDragHandle> _eyedropperDragHandle;
    Ref<BrushPreviewButtonView> _brushPreviewButton;
    ILocalizationService* _localizationService = nullptr;
    ILocalizedTextApplier* _localizedTextApplier = nullptr;
    bool _isClosing = false;

private:
    void OnLineWidthBarChanged(float value);
    void ShowHandleScale(float value);
    void ShowLineColor(Color color, float handleSeconds);
    void ShowNextButton(bool finishes);
    void OnBrushItemClicked(const BrushHudOptionSO* option);
    void OnEyedropperDragStarted(Vec2 screenPosition);
    void OnEyedropperDragEnded(Vec2 screenPosition);
    bool IsDroppedForNothing(Vec2 screenPosition) const;
    Routine SampleScreenColor(Vec2 screenPosition, std::function<void(bool, Color)> callback);
    Tween LeaveMotionOf(Node& tool) const;

    Ref<Group> _tools;  // everything but the overlay
    Ref<Group> _blockingOverlay;
    Ref<Label> _blockingOverlayText;
    Ref<Image> _imageArrow;  // on the Next button
    std::shared_ptr<Sprite> _finishButtonIcon, _nextButtonIcon;
    Color _nextButtonPaint, _finishButtonPaint;
    Ref<Slider> _coverageFill, _errorFill, _progressBar;
    Ref<StepDots> _stepDots;
    Ref<Card> _handleImage;  // of the width bar, in the line's colour
    Ref<Node> _handleDot;    // in it, larger for wider lines
    Ref<Rectangle> _eyedropperReturnArea, _topPanelCancelArea;
    Ref<BrushDropdownPanelView> _brushDropdownPanel;

    IBrushHudService* _brushHudService = nullptr;
    Color _committedLineColor, _previewLineColor;  // the preview is what the eyedropper is over
    Tween _lineWidthTween;                         // the bar moves by itself
    bool _eyedropperDragging = false;
    Vec2 _eyedropperStartScreenPosition;
    RoutineHandle _sample;
};

}  // namespace quenrel

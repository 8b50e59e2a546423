#include "Game/SoloDrawing/Controls/BrushPreviewButtonView.h"

#include "Engine/UI/Motion.h"
#include "Game/DrawScripts/Brushes/IBrushHudService.h"

namespace quenrel {

namespace {
constexpr const char* kNameless = "Brush";
}

void BrushPreviewButtonView::OnEnabled() {
    if (_button) _button->Clicked.Subscribe(this, [this] { Clicked.Raise(); });
    ApplyVisuals(true);
}

void BrushPreviewButtonView::OnDisabled() {
    if (_button) _button->Clicked.Unsubscribe(this);
    KillTweens();
}

void BrushPreviewButtonView::SetVisible(bool visible) { GetNode().SetActive(visible); }

void BrushPreviewButtonView::SetInteractable(bool interactable) {
    if (_button) _button->SetInteractable(interactable);
}

void BrushPreviewButtonView::SetBrush(const BrushHudOptionSO* option, std::shared_ptr<Sprite> preview, Color color,
                                      bool immediate) {
    Show(option ? option->DisplayName() : kNameless, std::move(preview));
    SetBrushColor(color, immediate);
}

void BrushPreviewButtonView::SetFallback(const std::string& name, Color color, bool immediate) {
    Show(name.empty() ? kNameless : name, nullptr);
    SetBrushColor(color, immediate);
}

void BrushPreviewButtonView::Show(const std::string& name, std::shared_ptr<Sprite> preview) {
    if (_nameText) _nameText->SetText(name);
    if (!_strokePreview) return;
    _strokePreview->GetNode().SetActive(preview != nullptr);
    _strokePreview->SetSprite(std::move(preview));
}

void BrushPreviewButtonView::SetBrushColor(Color color, bool immediate) {
    _currentBrushColor = color.WithAlpha(1);
    ApplyVisuals(immediate);
}

void BrushPreviewButtonView::ApplyVisuals(bool immediate) {
    Paint(_strokePreview, _currentBrushColor, immediate);
    Paint(_tip, _currentBrushColor, immediate);
    if (!_autoContrastBackground) return;
    const bool isLight = Luminance(_currentBrushColor) >= _darkBackgroundThreshold;
    Paint(_background, isLight ? _darkBackground : _lightBackground, immediate);
}

void BrushPreviewButtonView::Paint(const Ref<Image>& image, Color color, bool immediate) const {
    if (!image) return;
    quenrel::KillTweens(image.Get());
    if (immediate || _colorTweenDuration <= 0 || !image->IsActive()) {
        image->SetColor(color);
    } else {
        ColorTo(*image, color, _colorTweenDuration);
    }
}

void BrushPreviewButtonView::KillTweens() {
    for (const Ref<Image>& image : {_background, _strokePreview, _tip}) quenrel::KillTweens(image.Get());
    if (_button) quenrel::KillTweens(&_button->GetNode());
}

}  // namespace quenrel

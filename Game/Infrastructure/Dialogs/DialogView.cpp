#include "Game/Infrastructure/Dialogs/DialogView.h"

#include "Engine/Tween/Tween.h"
#include "Engine/UI/Graphic.h"
#include "Engine/UI/TappedPlaces.h"

namespace quenrel {

void DialogView::Construct(ILocalizationService* localizationService, IDialogService* dialogService,
                           ILocalizedTextApplier* textApplier) {
    _localizationService = localizationService;
    _dialogService = dialogService;
    _localizedTextApplier = textApplier;
    GetNode().GetOrAdd<Deliberate>();
    ApplyLocalization();
}

void DialogView::CloseSelf() {
    if (_dialogService) _dialogService->HideCurrentDialog();
}

void DialogView::SetTouchable(bool touchable) { OwnGroup().interactable = OwnGroup().catchesPointer = touchable; }

void DialogView::ShowOpenAnimation() {
    Node& node = GetNode();
    KillTweens(&node);
    SetTouchable(false);
    OwnGroup().alpha = 0;
    node.SetLocalScale({0.95f, 0.95f, 0.95f});
    const auto setAlpha = [this](float alpha) { OwnGroup().alpha = alpha; };
    MakeSequence()
        .Append(Animate(0.22f, setAlpha, 0, 1).Ease(Easing::OutQuad))
        .Join(ScaleTo(node, 1, 0.28f).Ease(Easing::OutBack, 1.35f))
        .BoundTo(node)
        .OnComplete([this] { SetTouchable(true); });
}

void DialogView::ShowCloseAnimation() {
    Node& node = GetNode();
    KillTweens(&node);
    SetTouchable(false);
    const auto setAlpha = [this](float alpha) { OwnGroup().alpha = alpha; };
    MakeSequence()
        .Append(Animate(0.3f, setAlpha, OwnGroup().alpha, 0).Ease(Easing::InOutQuad))
        .Join(ScaleTo(node, 0.8f, 0.3f).Ease(Easing::InBack))
        .BoundTo(node)
        .OnComplete([&node] { node.Destroy(); });
}

void DialogView::Set(Label* text, const std::string& key, const std::string& fallback) {
    if (_localizedTextApplier) {
        _localizedTextApplier->Set(text, key, fallback);
    } else if (text) {
        text->SetText(_localizationService ? _localizationService->Get(key, fallback) : fallback);
    }
}

void DialogView::SetRaw(Label* text, const std::string& value) {
    if (_localizedTextApplier) {
        _localizedTextApplier->SetRaw(text, value);
    } else if (text) {
        text->SetText(value);
    }
}

void DialogView::SetLtr(Label* text, const std::string& value) {
    SetRaw(text, _localizedTextApplier ? _localizedTextApplier->WrapLtrIfNeeded(value) : value);
}

void DialogView::SetLabelValue(Label* text, const std::string& labelKey, const std::string& labelFallback,
                               const std::string& value, bool valueIsLtr) {
    if (_localizedTextApplier) {
        _localizedTextApplier->SetLabelValue(text, labelKey, labelFallback, value, valueIsLtr);
    } else if (text) {
        text->SetText((_localizationService ? _localizationService->Get(labelKey, labelFallback) : labelFallback) +
                      " " + value);
    }
}

}  // namespace quenrel

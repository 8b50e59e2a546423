#include "Game/Multiplayer/Hud/EmojiDialog.h"

#include <fmt/format.h>

namespace quenrel {

void EmojiButton::OnCreated() {
    if (!_button) _button = GetNode().Get<Button>();
    if (_button) _button->Clicked.Subscribe(this, [this] { Clicked.Raise(_emojiId); });
}

void EmojiButton::SetInteractable(bool on) {
    if (_button) _button->SetInteractable(on);
}

void EmojiDialog::OnCreated() {
    for (const Ref<EmojiButton>& button : _emojiButtons) {
        button->Clicked.Subscribe(this, [this](int emojiId) {
            EmojiClicked.Raise(emojiId);
            CloseSelf();
        });
    }
    if (_closeButton) _closeButton->Clicked.Subscribe(this, [this] { CloseSelf(); });
}

void EmojiDialog::SetRemaining(int remaining, int max) {
    if (!_remainingLabel) return;
    remaining = std::max(std::min(remaining, max), 0);
    SetLtr(_remainingLabel.Get(), fmt::format(fmt::runtime(_format), remaining, max));
    _remainingLabel->SetColor(_remainingLabel->GetColor().WithAlpha(remaining > 0 ? 1 : 0.6f));
}

void EmojiDialog::SetButtonsInteractable(bool on) {
    for (const Ref<EmojiButton>& button : _emojiButtons) button->SetInteractable(on);
}

}  // namespace quenrel

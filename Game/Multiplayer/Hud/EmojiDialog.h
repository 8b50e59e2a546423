#pragma once

#include <string>
#include <vector>

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// One emoji of the picker. It stands on the node of a button.
class EmojiButton : public Component {
public:
    FIELDS(_button, _emojiId)
    Event<int> Clicked;

    void SetInteractable(bool on);
    void OnCreated() override;

private:
    Ref<Button> _button;
    int _emojiId = 0;
};

// The picker of emoji. It closes by itself once one is chosen.
class EmojiDialog : public DialogView {
public:
    FIELDS(_emojiButtons, _closeButton, _remainingLabel, _format)
    Event<int> EmojiClicked;

    void SetRemaining(int remaining, int max);
    void SetButtonsInteractable(bool on);
    void OnCreated() override;

private:
    std::vector<Ref<EmojiButton>> _emojiButtons;
    Ref<Button> _closeButton;
    Ref<Label> _remainingLabel;
    std::string _format = "{0}/{1}";  // how many are left, of how many
};

}  // namespace quenrel

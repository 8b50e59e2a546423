#pragma once

#include <functional>

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// Asks whether the player really wants to give the drawing up.
class ExitDrawingDialog : public DialogView {
public:
    FIELDS(_leaveButton, _stayButton, _closeButton, _titleText, _messageText, _leaveButtonLabel, _stayButtonLabel)

    // Opens it. A template without this class holds nobody up.
    static ExitDrawingDialog* Ask(IDialogService& dialogs, std::function<void()> onConfirm);

    void Init(std::function<void()> onConfirm) { _onConfirm = std::move(onConfirm); }
    void OnCreated() override;

protected:
    void ApplyLocalization() override;

private:
    void Leave();

    Ref<Button> _leaveButton, _stayButton, _closeButton;
    Ref<Label> _titleText, _messageText, _leaveButtonLabel, _stayButtonLabel;
    std::function<void()> _onConfirm;
};

}  // namespace quenrel

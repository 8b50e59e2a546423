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
    static ExitDrawingDialog* Ask(IDialogService& dialogs, std::function<void()> onConfirm,
                                  std::function<void()> onStay = nullptr);

    // Staying is whatever closes it but Leave.
    void Init(std::function<void()> onConfirm, std::function<void()> onStay = nullptr) {
        _onConfirm = std::move(onConfirm);
        _onStay = std::move(onStay);
    }
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    void ApplyLocalization() override;

private:
    void Leave();

    Ref<Button> _leaveButton, _stayButton, _closeButton;
    Ref<Label> _titleText, _messageText, _leaveButtonLabel, _stayButtonLabel;
    std::function<void()> _onConfirm, _onStay;
};

}  // namespace quenrel

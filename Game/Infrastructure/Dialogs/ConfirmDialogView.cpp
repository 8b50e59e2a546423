/*
 * Fills in the texts and ties the buttons to the two answers; the close button counts as a cancel.
 */
#include "Game/Infrastructure/Dialogs/ConfirmDialogView.h"

namespace quenrel {

void ConfirmDialogView::Setup(const std::string& title, const std::string& body, const std::string& okText,
                              const std::string& cancelText) {
    SetRaw(_title.Get(), title);
    SetRaw(_body.Get(), body);
    SetRaw(_okLabel.Get(), okText);
    SetRaw(_cancelLabel.Get(), cancelText);
    const auto answer = [this](const Ref<Button>& button, const Event<>& event) {
        if (!button) return;
        // Setup may run again on the same view; without this one click would raise the event
        // twice.
        button->Clicked.Clear();
        button->Clicked.Subscribe(this, [&event] { event.Raise(); });
    };
    answer(_okButton, OnOk);
    answer(_cancelButton, OnCancel);
    answer(_close, OnCancel);
}

}  // namespace quenrel

/*
 * Offers a question's answers as two events, so the dialog needs to know nothing of what follows.
 * Setup ties the buttons to them.
 */
#pragma once

#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Dialogs/DialogView.h"

namespace quenrel {

// A question with two answers. Whoever opened it closes it.
class ConfirmDialogView : public DialogView {
public:
    // Raised on a click only; closing the dialog from code raises neither event.
    Event<> OnOk;
    Event<> OnCancel;

    void Setup(const std::string& title, const std::string& body, const std::string& okText,
               const std::string& cancelText);

    FIELDS(_title, _body, _okLabel, _cancelLabel, _okButton, _cancelButton, _close)

private:
    Ref<Label> _title;
    Ref<Label> _body;
    Ref<Label> _okLabel;
    Ref<Label> _cancelLabel;
    Ref<Button> _okButton;
    Ref<Button> _cancelButton;
    Ref<Button> _close;
};

}  // namespace quenrel

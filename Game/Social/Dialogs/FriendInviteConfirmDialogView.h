/*
 * Declares a dialog with one message and two answers, each reported through its own action.
 */
#pragma once

#include "Game/Social/Dialogs/FriendDialogView.h"

namespace quenrel {

// The question that a friend's link opens.
class FriendInviteConfirmDialogView : public FriendDialogView {
public:
    // The name may be blank, and either action may be null: its button then just closes.
    void Init(const std::string& inviterName, Action onAccept, Action onDecline);

    FIELDS(_title, _message, _acceptButton, _acceptLabel, _declineButton, _declineLabel)

protected:
    void ApplyLocalization() override;

private:
    Ref<Label> _title, _message;
    Ref<Button> _acceptButton, _declineButton;
    Ref<Label> _acceptLabel, _declineLabel;
};

}  // namespace quenrel

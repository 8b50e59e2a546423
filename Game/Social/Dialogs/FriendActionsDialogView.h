#pragma once

#include "Game/Social/Dialogs/FriendDialogView.h"

namespace quenrel {

// Remove a friend, block them, or neither.
class FriendActionsDialogView : public FriendDialogView {
public:
    // Remove and Block are shown only with their action.
    void Init(const std::string& friendName, Action onRemove, Action onBlock, Action onCancel);

    FIELDS(_titleText, _messageText, _removeButton, _removeLabel, _blockButton, _blockLabel, _cancelButton)

protected:
    void ApplyLocalization() override;

private:
    Ref<Label> _titleText, _messageText;
    Ref<Button> _removeButton, _blockButton, _cancelButton;
    Ref<Label> _removeLabel, _blockLabel;
};

}  // namespace quenrel

#pragma once

#include "Engine/Async/Task.h"
#include "Game/Social/Dialogs/FriendDialogView.h"

namespace quenrel {

// The player's own code, to copy or share, and a field for a friend's.
class AddFriendDialogView : public FriendDialogView {
public:
    // `onCopy` runs when the code is on the clipboard; `onAddFriend` gets a whole code.
    void Init(const std::string& myCode, Action onCopy, Action onShare, TextAction onAddFriend, Action onClose);

    FIELDS(_title, _description, _myCodeButton, _myCodeText, _shareButton, _shareLabel, _inputField, _addButton,
           _addLabel, _closeButton)

protected:
    void ApplyLocalization() override;

private:
    void ShowEntry(const std::string& typed);
    void Add();
    void ContinueTyping();
    Task<> FocusOnceOpen();

    Ref<Label> _title, _description;
    Ref<Button> _myCodeButton, _shareButton, _addButton, _closeButton;
    Ref<Label> _myCodeText, _shareLabel, _addLabel;
    Ref<InputField> _inputField;
    TextAction _onAdd;
};

}  // namespace quenrel

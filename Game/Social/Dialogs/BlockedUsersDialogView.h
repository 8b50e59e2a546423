#pragma once

#include "Game/Social/Dialogs/FriendDialogView.h"
#include "Game/Social/Dialogs/FriendItems.h"

namespace quenrel {

class BlockedUserRowView : public Component {
public:
    void Init(const std::string& title, const std::string& unblockLabel, std::function<void()> onUnblock);

    FIELDS(_titleText, _unblockButton, _unblockText)

private:
    Ref<Label> _titleText, _unblockText;
    Ref<Button> _unblockButton;
};

// Whom the player has blocked. Unblocking changes nothing here until the caller shows the list anew.
class BlockedUsersDialogView : public FriendDialogView {
public:
    void Init(const std::vector<ProfileFriendItemData>& blocked, TextAction onUnblock);  // gets the uid

    FIELDS(_title, _listRoot, _rowPrefab, _emptyRoot, _emptyText, _closeButton)

protected:
    void ApplyLocalization() override;

private:
    Ref<Label> _title, _emptyText;
    Ref<Node> _listRoot, _emptyRoot;
    TemplateRef _rowPrefab;
    Ref<Button> _closeButton;
    std::vector<Ref<BlockedUserRowView>> _spawned;
};

}  // namespace quenrel

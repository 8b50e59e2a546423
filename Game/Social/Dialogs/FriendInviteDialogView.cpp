/*
 * Lists friends to invite and reports the one chosen. Init builds a row for each friend with a uid
 * and hands all rows the same handler, to which each row binds its own uid. A tap closes the
 * dialog first and then reports.
 */
#include "Game/Social/Dialogs/FriendInviteDialogView.h"

#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Social/Dialogs/FriendItems.h"

namespace quenrel {

void FriendInviteDialogItemView::Init(const FriendInviteDialogItemData& data, const std::string& inviteLabel,
                                      FriendDialogView::TextAction onInvite) {
    if (_nameText) _nameText->SetText(NameOrShortId(data.DisplayName, data.Uid));
    if (_inviteButtonLabel) _inviteButtonLabel->SetText(inviteLabel);
    if (_portrait) {
        _portrait->SetAvatar(data.AvatarSprites);
        _portrait->SetOnline(data.IsOnline);
    }
    if (!_inviteButton) return;
    // A friend who can't be invited keeps a visible but disabled button.
    _inviteButton->SetInteractable(data.CanInvite && !data.Uid.empty());
    // The uid is bound as a copy, since `data` belongs to the caller's list. `onInvite` isn't
    // checked for null here: the dialog passes a handler that is never empty and does the check
    // itself.
    _inviteButton->Clicked.Subscribe(this, std::bind_front(std::move(onInvite), data.Uid));
}

void FriendInviteDialogView::ApplyLocalization() {
    Set(_titleText.Get(), LocKeys::MultiplayerRoom::InviteFriend, "Invite Friend");
    Set(_emptyText.Get(), LocKeys::Friends::Empty, "You have not added any friends yet.");
}

void FriendInviteDialogView::Init(const std::vector<FriendInviteDialogItemData>& friends, TextAction onInvite,
                                  Action onClose) {
    CloseWith(_closeButton, std::move(onClose));
    for (const auto& item : std::exchange(_spawnedItems, {})) item->GetNode().Destroy();
    const std::string label = Text(LocKeys::MultiplayerRoom::Invite, "Invite");
    const auto invite = [this, onInvite](const std::string& uid) {
        CloseSelf();
        if (onInvite) onInvite(uid);
    };
    // An earlier call without friends may have hidden the root, and the rows are to be made under
    // an active one. It is hidden again below if none came of it.
    if (_itemsRoot) _itemsRoot->SetActive(true);
    for (const FriendInviteDialogItemData& data : friends) {
        if (data.Uid.empty() || !_itemsRoot || !_itemPrefab) continue;
        _spawnedItems.emplace_back(_itemPrefab->Instantiate<FriendInviteDialogItemView>(_itemsRoot.Get()));
        _spawnedItems.back()->Init(data, label, invite);
    }
    if (_itemsRoot) _itemsRoot->SetActive(!_spawnedItems.empty());
    if (_emptyRoot) _emptyRoot->SetActive(_spawnedItems.empty());
}

}  // namespace quenrel

/*
 * Lists blocked players, one row each with a button to unblock. Init can be called again on an
 * open dialog: it destroys the rows of the last call and builds new ones. A tap reports the uid
 * and leaves the row in place.
 */
#include "Game/Social/Dialogs/BlockedUsersDialogView.h"

#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

void BlockedUserRowView::Init(const std::string& title, const std::string& unblockLabel,
                              std::function<void()> onUnblock) {
    if (_titleText) _titleText->SetText(title);
    if (_unblockText) _unblockText->SetText(unblockLabel);
    if (_unblockButton) _unblockButton->Clicked.Subscribe(this, std::move(onUnblock));
}

void BlockedUsersDialogView::ApplyLocalization() {
    Set(_title.Get(), LocKeys::Friends::BlockedUsers, "Blocked Users");
    Set(_emptyText.Get(), "ui.fr.blocked_empty", "No blocked users");
}

void BlockedUsersDialogView::Init(const std::vector<ProfileFriendItemData>& blocked, TextAction onUnblock) {
    CloseWith(_closeButton, nullptr);
    for (const auto& row : std::exchange(_spawned, {})) row->GetNode().Destroy();
    const std::string label = Text("ui.fr.unblock", "Unblock");
    for (const ProfileFriendItemData& player : blocked) {
        // A player without a uid gets no row, as there would be nothing to report.
        if (player.Uid.empty() || !_listRoot || !_rowPrefab) continue;
        auto* row = _rowPrefab->Instantiate<BlockedUserRowView>(_listRoot.Get());
        row->Init(NameOrShortId(player.Title, player.Uid), label, [onUnblock, uid = player.Uid] {
            if (onUnblock) onUnblock(uid);
        });
        _spawned.emplace_back(row);
    }
    // Counts rows, not players: a list of entries without uids also shows the empty text.
    if (_emptyRoot) _emptyRoot->SetActive(_spawned.empty());
}

}  // namespace quenrel

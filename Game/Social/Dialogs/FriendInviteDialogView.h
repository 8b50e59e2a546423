/*
 * Declares the invitation dialog, its rows and the data they show. The caller fills one item for
 * each friend, and the dialog makes a row view from it.
 */
#pragma once

#include "Game/Social/Dialogs/FriendDialogView.h"
#include "Game/Social/Dialogs/FriendPortrait.h"

namespace quenrel {

struct FriendInviteDialogItemData {
    // An item with an empty Uid gets no row. DisplayName may be empty: the row then shows a short
    // form of the uid.
    std::string Uid, DisplayName;
    bool IsOnline = false;
    // False unless the caller sets it, so an item with just a uid and a name can't be invited.
    bool CanInvite = false;
    std::vector<AvatarLayerSprite> AvatarSprites{};
};

class FriendInviteDialogItemView : public Component {
public:
    void Init(const FriendInviteDialogItemData& data, const std::string& inviteLabel,
              FriendDialogView::TextAction onInvite);

    FIELDS(_nameText, _inviteButtonLabel, _portrait, _inviteButton)

private:
    Ref<Label> _nameText, _inviteButtonLabel;
    Ref<FriendPortrait> _portrait;
    Ref<Button> _inviteButton;
};

// Which friend to invite into a room. Choosing one closes it.
class FriendInviteDialogView : public FriendDialogView {
public:
    // `onInvite` gets the uid.
    void Init(const std::vector<FriendInviteDialogItemData>& friends, TextAction onInvite, Action onClose);

    FIELDS(_titleText, _emptyText, _emptyRoot, _itemsRoot, _itemPrefab, _closeButton)

protected:
    void ApplyLocalization() override;

private:
    Ref<Label> _titleText, _emptyText;
    Ref<Node> _emptyRoot, _itemsRoot;
    TemplateRef _itemPrefab;
    Ref<Button> _closeButton;
    // The rows of the last Init, kept so that the next one can destroy them.
    std::vector<Ref<FriendInviteDialogItemView>> _spawnedItems;
};

}  // namespace quenrel

#include "Game/Social/SocialTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Social/Dialogs/AddFriendDialogView.h"
#include "Game/Social/Dialogs/BlockedUsersDialogView.h"
#include "Game/Social/Dialogs/FriendActionsDialogView.h"
#include "Game/Social/Dialogs/FriendInviteConfirmDialogView.h"
#include "Game/Social/Dialogs/FriendInviteDialogView.h"
#include "Game/Social/Dialogs/FriendPortrait.h"
#include "Game/Social/Dialogs/IncomingGameInviteDialogView.h"
#include "Game/Social/Dialogs/ReportOpponentDialog.h"

namespace quenrel {

void AddSocialTypes() {
    ComponentTypes::Add<AddFriendDialogView>("AddFriendDialogView");
    ComponentTypes::Add<BlockedUserRowView>("BlockedUserRowView");
    ComponentTypes::Add<BlockedUsersDialogView>("BlockedUsersDialogView");
    ComponentTypes::Add<FriendActionsDialogView>("FriendActionsDialogView");
    ComponentTypes::Add<FriendInviteConfirmDialogView>("FriendInviteConfirmDialogView");
    ComponentTypes::Add<FriendInviteDialogItemView>("FriendInviteDialogItemView");
    ComponentTypes::Add<FriendInviteDialogView>("FriendInviteDialogView");
    ComponentTypes::Add<FriendPortrait>("FriendPortrait");
    ComponentTypes::Add<IncomingGameInviteDialogView>("IncomingGameInviteDialogView");
    ComponentTypes::Add<ReportOpponentDialog>("ReportOpponentDialog");
    ComponentTypes::Add<ReportOpponentItemView>("ReportOpponentItemView");
}

}  // namespace quenrel

/*
 * Registers the components of the achievement toasts, the sticker album and the profile screens
 * with ComponentTypes, each under a text equal to its class name. Nothing ties the text to the
 * class: after a renaming in code the old text still compiles and stays the registered name.
 */
#include "Game/Achievement/AchievementTypes.h"

#include "Engine/Scene/ComponentTypes.h"
#include "Game/Achievement/Awards/ToastPresenter.h"
#include "Game/Achievement/Awards/ToastView.h"
#include "Game/Achievement/Profile/AgeInputDialogView.h"
#include "Game/Achievement/Profile/ProfileMediator.h"
#include "Game/Achievement/Profile/StickerAlbumWidget.h"
#include "Game/Achievement/Profile/StickerView.h"

namespace quenrel {

void AddAchievementTypes() {
    ComponentTypes::Add<AgeInputDialogView>("AgeInputDialogView");
    // The row and tab types have no include of their own here; they come in through the profile
    // headers above.
    ComponentTypes::Add<ProfileFriendRowView>("ProfileFriendRowView");
    ComponentTypes::Add<ProfileFriendsTabWidget>("ProfileFriendsTabWidget");
    ComponentTypes::Add<ProfileIncomingRequestRowView>("ProfileIncomingRequestRowView");
    ComponentTypes::Add<ProfileOutgoingRequestRowView>("ProfileOutgoingRequestRowView");
    ComponentTypes::Add<ProfileMediator>("ProfileMediator");
    ComponentTypes::Add<StickerAlbumWidget>("StickerAlbumWidget");
    ComponentTypes::Add<StickerView>("StickerView");
    ComponentTypes::Add<ToastPresenter>("ToastPresenter");
    ComponentTypes::Add<ToastView>("ToastView");
}

}  // namespace quenrel

// What happens in the profile's friends tab. FriendsTab.cpp loads, polls and shows the lists and changes them;
// FriendsTabAdding.cpp has the ways to a new friend.
#pragma once

#include <map>

#include "Game/Achievement/FriendsTab/FriendBanners.h"
#include "Game/Social/Dialogs/FriendItems.h"

namespace quenrel {

class BlockedUsersDialogView;
class FriendInviteLinkBuilder;
class IAvatarService;
class IDialogService;
class IFriendCodeService;
class ILocalizationService;
class IProfileService;
class IShareService;
class OwnServerHint;
class ProfileFriendsTabWidget;
class PublicProfile;
class SupportId;
struct FriendsOperation;

class FriendsTab {
public:
    FriendsTab(IFriendsService* friends, IFriendCodeService* codes, IProfileService* profile, IAvatarService* avatar,
               PublicProfile* publicProfile, SupportId* supportId, IDialogService* dialogs, FriendBanners* banners,
               ILocalizationService* texts, IShareService* share, FriendInviteLinkBuilder* links,
               OwnServerHint* ownServerHint);

    // A visit to the profile, which lasts until `left` is cancelled. Whatever ends later changes nothing on screen.
    void BeginVisit(ProfileFriendsTabWidget* widget, CancelToken left);
    void EndVisit();

    void Open();  // shows what is known, asks the server, and asks again every ten seconds
    void StopPolling();
    void OpenWithInvite(const std::string& friendCode);  // from a friend's link; doesn't poll

    // A name of the player's own choice, in place of a rolled one. No control leads here.
    Task<> RunSetCustomDisplayName(std::string rawName);

private:
    // Flows hold on to the visit that started them, so that a late one never clears a flag of the next.
    struct Visit {
        CancelToken left;
        bool isLoading = false;
        bool isAskedAgain = false;  // the tab was tapped while it was loading
        bool isBusy = false;        // a change is on its way, and others are ignored
        bool isOpeningDialog = false;
        bool IsOver() const { return left.IsCancelled(); }
    };
    using VisitRef = std::shared_ptr<Visit>;

    void ShowWhatIsKnown();
    void RefreshFriendsView();
    std::vector<ProfileFriendItemData> BuildFriends();
    Task<> EnsureFriendsLoadedAsync(VisitRef visit);
    Task<> RunFriendsPollingLoop(VisitRef visit, CancelToken stopped);

    std::function<void(const std::string& uid)> Running(const FriendsOperation& operation);
    Task<> RunFriendsOp(VisitRef visit, const FriendsOperation& operation, std::string uid);
    void ShowFriendActions(const ProfileFriendItemData& item);
    void ShowBlockedUsers();
    void FillBlockedUsers();

    Task<> ShowAddFriendDialogAsync(VisitRef visit);
    void ShowAddFriendDialog(const std::string& code);
    void ShareCode(const std::string& code);
    Task<> OpenFriendInviteFromDeepLinkAsync(VisitRef visit, std::string code);
    void StartAddFriend(const std::string& code);
    Task<> RunAddFriend(VisitRef visit, std::string code);

    IFriendsService* _friends;
    IFriendCodeService* _codes;
    IProfileService* _profile;
    IAvatarService* _avatar;
    PublicProfile* _publicProfile;
    SupportId* _supportId;
    IDialogService* _dialogs;
    FriendBanners* _banners;
    ILocalizationService* _texts;
    IShareService* _share;
    FriendInviteLinkBuilder* _links;
    OwnServerHint* _ownServerHint;

    VisitRef _visit = std::make_shared<Visit>();
    std::optional<CancelSource> _polling;
    Ref<ProfileFriendsTabWidget> _widget;
    Ref<BlockedUsersDialogView> _blockedDialog;
    // By uid. Dressing every friend anew would be most of the work of a refresh.
    std::map<std::string, std::pair<AvatarConfig, std::vector<AvatarLayerSprite>>> _dressed;
};

}  // namespace quenrel

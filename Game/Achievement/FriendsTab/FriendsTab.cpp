/*
 * Loads the player's friends, shows them in the profile's widget, keeps them fresh by polling and
 * sends the changes asked for in a row. BeginVisit makes a new Visit and subscribes to the widget;
 * a tap then goes through Running to RunFriendsOp, steered by a FriendsOperation entry. The lists
 * stay in the friends service, and its FriendsChanged event leads back to RefreshFriendsView.
 * Coroutines carry the Visit they began with and test its `left` token after waiting, because the
 * widget may belong to a later visit by then. EndVisit takes back the subscriptions.
 */
#include "Game/Achievement/FriendsTab/FriendsTab.h"

#include "Engine/Base/Text.h"
#include "Game/Achievement/FriendsTab/ProfileFriendsTabWidget.h"
#include "Game/Achievement/FriendsTab/PublicProfile.h"
#include "Game/Achievement/Player/DisplayNameValidator.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Social/Dialogs/BlockedUsersDialogView.h"
#include "Game/Social/Dialogs/FriendActionsDialogView.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::Friends;
using Widget = ProfileFriendsTabWidget;

// In seconds. The loop waits before it asks, so the first poll comes ten seconds after opening;
// Open itself does the load at the start.
constexpr double kFriendsPollingInterval = 10;
constexpr double kDoubleTap = 0.4;

// Item must take uid and title as its first two values. Whatever else it has, such as a friend's
// online flag, keeps its default.
template <class Item, class Player>
std::vector<Item> ItemsOf(const std::vector<Player>& players) {
    std::vector<Item> items;
    for (const Player& player : players) items.push_back({player.Uid, NameOrShortId(player.DisplayName, player.Uid)});
    return items;
}

}  // namespace

// A change on the server that is asked for in a row.
struct FriendsOperation {
    Task<FriendsOpResult> (IFriendsService::*start)(std::string uid, CancelToken);
    // Called with true before the request and with false after it, on the same widget.
    void (Widget::*markRow)(const std::string& uid, bool loading);
    // The key serves twice, as the banner's dedup key and as the key of its text; `failure` is the
    // fallback text.
    const char *failureKey, *failure;                   // when the server can't be reached
    // An entry that names no texts of its own here shows the failure texts for a lack of room too.
    // Only kBlock names them.
    const char *fullKey = failureKey, *full = failure;  // when there is no room for one more
};

namespace {

// The entries must last as long as the program, since the callbacks made by Running hold
// references to them, not copies.
constexpr FriendsOperation kAccept{&IFriendsService::AcceptIncomingAsync, &Widget::SetIncomingLoading,
                                   Keys::AcceptRequestFailed, "Could not accept request."};
constexpr FriendsOperation kDecline{&IFriendsService::DeclineIncomingAsync, &Widget::SetIncomingLoading,
                                    Keys::DeclineRequestFailed, "Could not decline request."};
constexpr FriendsOperation kCancel{&IFriendsService::CancelOutgoingAsync, &Widget::SetOutgoingLoading,
                                   Keys::CancelRequestFailed, "Could not cancel request."};
constexpr FriendsOperation kRemove{&IFriendsService::RemoveFriendAsync, &Widget::SetFriendLoading,
                                   Keys::RemoveFriendFailed, "Could not remove friend."};
constexpr FriendsOperation kBlock{&IFriendsService::BlockAsync, &Widget::SetFriendLoading,
                                  Keys::BlockFriendFailed,      "Could not block player.",
                                  Keys::TooManyBlocked,         "Too many blocked players. Unblock one first."};
constexpr FriendsOperation kUnblock{&IFriendsService::UnblockAsync, &Widget::SetFriendLoading,
                                    Keys::UnblockFriendFailed, "Could not unblock player."};

}  // namespace

// Only stores the pointers. Nothing is owned here, so the services must outlive the tab, and
// nothing is subscribed before BeginVisit.
FriendsTab::FriendsTab(IFriendsService* friends, IFriendCodeService* codes, IProfileService* profile,
                       IAvatarService* avatar, PublicProfile* publicProfile, SupportId* supportId,
                       IDialogService* dialogs, FriendBanners* banners, ILocalizationService* texts,
                       IShareService* share, FriendInviteLinkBuilder* links, OwnServerHint* ownServerHint)
    : _friends(friends),
      _codes(codes),
      _profile(profile),
      _avatar(avatar),
      _publicProfile(publicProfile),
      _supportId(supportId),
      _dialogs(dialogs),
      _banners(banners),
      _texts(texts),
      _share(share),
      _links(links),
      _ownServerHint(ownServerHint) {}

// A new Visit means new flags. A change left over from the last visit still holds the old object
// and clears isBusy there, so it can't let a second change into this one.
void FriendsTab::BeginVisit(Widget* widget, CancelToken left) {
    _visit = std::make_shared<Visit>(Visit{left});
    _widget = widget;
    // Without a widget the visit still counts, and flows can run on it; there is just nothing to
    // listen to or draw on.
    if (!widget) return;
    widget->AcceptIncomingClicked.Subscribe(this, Running(kAccept));
    widget->DeclineIncomingClicked.Subscribe(this, Running(kDecline));
    widget->CancelOutgoingClicked.Subscribe(this, Running(kCancel));
    widget->RemoveFriendClicked.Subscribe(this, Running(kRemove));
    widget->BlockFriendClicked.Subscribe(this, Running(kBlock));
    widget->FriendMoreClicked.Subscribe(this, &FriendsTab::ShowFriendActions);
    widget->BlockedUsersClicked.Subscribe(this, &FriendsTab::ShowBlockedUsers);
    widget->InviteByLinkClicked.Subscribe(
        this, [this] { RunSafe(ShowAddFriendDialogAsync(_visit), "[ProfileState] Opening the add-friend dialog"); });
    // The polling loop draws nothing itself, so this event is how its results reach the widget.
    _friends->FriendsChanged.Subscribe(this, &FriendsTab::RefreshFriendsView);
}

// Doesn't cancel `left`, which belongs to the caller. With _widget empty, a late
// RefreshFriendsView returns at its first line.
void FriendsTab::EndVisit() {
    StopPolling();
    _friends->FriendsChanged.UnsubscribeAll(this);
    if (_widget) _widget->UnsubscribeAll(this);
    _widget = nullptr;
    _dressed.clear();
}

// --- the lists -------------------------------------------------------------------------------------------------------

void FriendsTab::Open() {
    // A filled _polling means that a loop is running, so opening the tab again starts no second
    // one.
    if (!_polling) RunSafe(RunFriendsPollingLoop(_visit, _polling.emplace().Token()), "[ProfileState] Polling");
    ShowWhatIsKnown();
    // Has to come before the load below, which sets isLoading itself. If a load is already
    // running, the call below returns at once, and this flag asks the running one to try again.
    _visit->isAskedAgain = _visit->isLoading;
    RunSafe(EnsureFriendsLoadedAsync(_visit), "[ProfileState] Loading friends");
}

void FriendsTab::StopPolling() {
    if (_polling) _polling->Cancel();
    _polling.reset();
}

// An uninitialized service means "still loading" here, but "unreachable" in RefreshFriendsView,
// which is therefore not called before a first load has ended.
void FriendsTab::ShowWhatIsKnown() {
    if (_friends->IsInitialized()) {
        RefreshFriendsView();
    } else if (_widget) {
        _widget->ShowLoading();
    }
}

void FriendsTab::RefreshFriendsView() {
    if (!_widget) return;
    if (!_friends->IsInitialized()) return _widget->ShowUnreachable();  // nobody knows whether there are friends
    _widget->Render(ItemsOf<ProfileFriendRequestItemData>(_friends->IncomingRequests()),
                    ItemsOf<ProfileFriendRequestItemData>(_friends->OutgoingRequests()), BuildFriends(),
                    !_friends->BlockedUids().empty());
}

// An alias goes before the display name, and NameOrShortId gets the uid for the case that neither
// is there. The order is that of the service.
std::vector<ProfileFriendItemData> FriendsTab::BuildFriends() {
    std::vector<ProfileFriendItemData> items;
    for (const FriendVM& each : _friends->Friends()) {
        const std::string& name = IsBlank(each.Alias) ? each.DisplayName : each.Alias;
        items.push_back({each.Uid, NameOrShortId(name, each.Uid), each.IsOnline});
        if (!each.AvatarConfig) continue;
        auto& [config, sprites] = _dressed[each.Uid];
        try {
            // The new config is stored before the sprites are asked for. If that throws, the
            // friend stays without sprites and isn't dressed again at each refresh, only after a
            // change of config or in the next visit.
            if (config != *each.AvatarConfig) sprites = _avatar->GetLayerSprites(config = *each.AvatarConfig);
        } catch (...) {
            sprites.clear();  // a friend without a face is still listed
        }
        items.back().AvatarSprites = sprites;
    }
    return items;
}

// While one load runs, others go straight on. A failure leaves the last lists, or says that there was one.
Task<> FriendsTab::EnsureFriendsLoadedAsync(VisitRef visit) {
    // A second caller returns without waiting for the first, so callers can't take the service for
    // initialized afterwards.
    if (std::exchange(visit->isLoading, true)) co_return;
    try {
        // Read before InitializeAsync changes the answer: a first load does without the
        // RefreshAsync below.
        const bool isFirst = !_friends->IsInitialized();
        if (isFirst) co_await _friends->InitializeAsync({});
        co_await _publicProfile->PublishNameAsync();
        visit->left.ThrowIfCancelled();
        try {
            co_await _friends->TouchPresenceAsync({});
        } catch (...) {
            // Every other call shows the player as online too.
        }
        // Stands outside the inner try, whose catch-all would swallow the cancellation.
        visit->left.ThrowIfCancelled();
        if (!isFirst) co_await _friends->RefreshAsync({});
        visit->left.ThrowIfCancelled();
        // Without friends the avatar isn't offered for upload.
        if (!_friends->Friends().empty()) co_await _publicProfile->UploadAvatarAsync();
    } catch (const Cancelled&) {
    } catch (...) {
        LogError("[ProfileState] Friends loading failed: " + Describe());
    }
    // Cleared before the retry below, which would otherwise return at its first line. The retry
    // also uses up isAskedAgain, so a tap during a load buys one more attempt and not an endless
    // row of them.
    visit->isLoading = false;
    if (visit->IsOver()) co_return;
    // The server may have come back while this one was waiting in vain.
    if (std::exchange(visit->isAskedAgain, false) && !_friends->IsInitialized())
        co_await EnsureFriendsLoadedAsync(visit);
    if (!visit->IsOver()) RefreshFriendsView();
}

Task<> FriendsTab::RunFriendsPollingLoop(VisitRef visit, CancelToken stopped) {
    while (!stopped.IsCancelled()) {
        // The wait comes first in the loop, so a turn skipped by `continue` still takes its ten
        // seconds.
        co_await Delay(kFriendsPollingInterval, stopped);
        // Polling never initializes the service. After a failed first load that is left to the
        // next opening of the tab or the next action.
        if (visit->isBusy || visit->isLoading || !_friends->IsInitialized()) continue;
        try {
            co_await _friends->RefreshAsync({});
        } catch (...) {
            // The lists stay as they are until the next turn.
        }
    }
}

// --- changing them ---------------------------------------------------------------------------------------------------

std::function<void(const std::string&)> FriendsTab::Running(const FriendsOperation& operation) {
    // _visit is read when the tap comes, so the change belongs to the visit of that moment.
    return [this, &operation](const std::string& uid) {
        RunSafe(RunFriendsOp(_visit, operation, uid), "[ProfileState] Friends operation failed");
    };
}

// Other refusals than for want of room get no banner: the lists show how things stand.
Task<> FriendsTab::RunFriendsOp(VisitRef visit, const FriendsOperation& operation, std::string uid) {
    if (std::exchange(visit->isBusy, true)) co_return;
    // Kept apart from _widget, which may be empty or another by the end; the row has to be
    // released where it was marked.
    const Ref<Widget> widget = _widget;
    if (widget) std::invoke(operation.markRow, *widget, uid, true);
    try {
        if (!_friends->IsInitialized()) co_await EnsureFriendsLoadedAsync(visit);
        visit->left.ThrowIfCancelled();
        // The empty token lets a change that was sent run to its end when the player leaves. Only
        // what follows on screen is dropped.
        const FriendsOpResult result = co_await std::invoke(operation.start, _friends, uid, CancelToken());
        visit->left.ThrowIfCancelled();
        // The one try is not to be spent on a server that isn't there.
        if (result.IsSuccess) RunSafe(_publicProfile->UploadAvatarAsync(), "[ProfileState] Uploading the avatar");
        if (result.Error == FriendsError::NetworkError) {
            _banners->Error(operation.failureKey, operation.failureKey, operation.failure);
        } else if (result.Error == FriendsError::RateLimited) {
            // For kBlock this error means a full list of blocked players. The other entries fall
            // back on their failure text.
            _banners->Error(operation.fullKey, operation.fullKey, operation.full);
        } else if (!result.IsSuccess) {
            co_await _friends->RefreshAsync({});  // a success has done so itself
        }
        // The next blocked player's button moves under the finger, where a second tap must not find it.
        if (_blockedDialog) co_await Delay(kDoubleTap, visit->left);
        // isBusy is still set during the delay above, so a second tap lands on the old button and
        // is ignored.
        FillBlockedUsers();
    } catch (const Cancelled&) {
    } catch (...) {
        LogError("[ProfileState] Friends operation failed: " + Describe());
    }
    visit->isBusy = false;
    if (widget && !visit->IsOver()) std::invoke(operation.markRow, *widget, uid, false);
}

void FriendsTab::ShowFriendActions(const ProfileFriendItemData& item) {
    auto* dialog = dynamic_cast<FriendActionsDialogView*>(_dialogs->ShowDialog(Dialogs::FriendActionsDialog));
    if (!dialog) return LogError("[ProfileState] The dialog carries no FriendActionsDialogView");
    // bind_front copies the uid, so the callbacks don't depend on `item` living as long as the
    // dialog.
    dialog->Init(item.Title, std::bind_front(Running(kRemove), item.Uid), std::bind_front(Running(kBlock), item.Uid),
                 nullptr);
}

void FriendsTab::ShowBlockedUsers() {
    _blockedDialog = dynamic_cast<BlockedUsersDialogView*>(_dialogs->ShowDialog(Dialogs::BlockedUsersDialog));
    FillBlockedUsers();
}

// Runs after each change that gets through, not just an unblocking, so Init has to bear being
// called again on an open dialog.
void FriendsTab::FillBlockedUsers() {
    if (!_blockedDialog) return;
    _blockedDialog->Init(ItemsOf<ProfileFriendItemData>(_friends->BlockedUsers()), Running(kUnblock));
}

Task<> FriendsTab::RunSetCustomDisplayName(std::string rawName) {
    const VisitRef visit = _visit;
    if (visit->isBusy) co_return;
    const std::string name = DisplayNameValidator::Normalize(rawName);
    if (std::string error; !DisplayNameValidator::TryValidate(name, error)) co_return _banners->NameInvalid(error);
    // No co_await lies between the test of isBusy and this line, so no other flow gets in between.
    // An invalid name has returned by now and leaves the flag alone.
    visit->isBusy = true;
    try {
        co_await EnsureFriendsLoadedAsync(visit);
        visit->left.ThrowIfCancelled();
        // Throws when the server doesn't take the name, and the profile then keeps the old one.
        co_await _friends->SetCustomDisplayNameAsync(name, {});
        _profile->SetDisplayName(name);  // also after the visit, or the old name would be published again
        visit->left.ThrowIfCancelled();
        _banners->Success("display_name_updated", Keys::NicknameUpdateSuccess, "Display name updated");
    } catch (const Cancelled&) {
    } catch (...) {
        _banners->NameRefused(Describe());
    }
    visit->isBusy = false;
}

}  // namespace quenrel

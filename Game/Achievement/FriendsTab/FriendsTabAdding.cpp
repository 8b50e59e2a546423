/*
 * Leads to a new friend in two ways: a dialog with the player's own code and a field for
 * another's, and a friend's link that ends in a question. Both come together in StartAddFriend,
 * which checks the code and passes it to RunAddFriend. The dialogs open only after waiting,
 * through WhenFree and with the visit's token. Adding shares isBusy with the changes in
 * FriendsTab.cpp, so one excludes the other.
 */
#include "Engine/Base/Text.h"
#include "Game/Achievement/FriendsTab/FriendsTab.h"
#include "Game/Achievement/FriendsTab/PublicProfile.h"
#include "Game/Achievement/FriendsTab/SupportId.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Localization/TextFormatter.h"
#include "Game/Services/Outreach/IShareService.h"
#include "Game/Services/Outreach/InviteLinks.h"
#include "Game/Services/Outreach/OwnServerHint.h"
#include "Game/Social/Dialogs/AddFriendDialogView.h"
#include "Game/Social/Dialogs/FriendInviteConfirmDialogView.h"
#include "Game/Social/Friends/IFriendCodeService.h"

namespace quenrel {

namespace Keys = LocKeys::Friends;

// It waits only for the player's code, which is mostly known: a slow server must not make the button seem dead.
Task<> FriendsTab::ShowAddFriendDialogAsync(VisitRef visit) {
    // A flag of its own, apart from isBusy, so that the dialog can be opened while a change is
    // under way.
    if (std::exchange(visit->isOpeningDialog, true)) co_return;
    ShowWhatIsKnown();
    RunSafe(EnsureFriendsLoadedAsync(visit), "[ProfileState] Loading friends");
    const std::string code = co_await _supportId->FetchAsync();
    visit->isOpeningDialog = false;
    if (visit->IsOver()) co_return;
    if (code.empty()) co_return _banners->Error("friends_code_not_ready", Keys::Error, "Friend code is not ready yet.");
    co_await _dialogs->WhenFree(visit->left, [this, code] { ShowAddFriendDialog(code); });
}

void FriendsTab::ShowAddFriendDialog(const std::string& code) {
    auto* dialog = dynamic_cast<AddFriendDialogView*>(_dialogs->ShowDialog(Dialogs::AddFriendDialog));
    if (!dialog) return;
    const auto copied = [this] {
        _banners->Success("friends_code_copied", Keys::FriendCodeCopied, "Friend code copied");
        _ownServerHint->ShowIfAlone();
    };
    // Sharing gets the player's own code bound in, while StartAddFriend receives the code that the
    // dialog hands over.
    dialog->Init(code, copied, std::bind_front(&FriendsTab::ShareCode, this, code),
                 std::bind_front(&FriendsTab::StartAddFriend, this), nullptr);
}

// Other programs get the texts in the order in which they are spoken.
void FriendsTab::ShareCode(const std::string& code) {
    // GetRaw leaves the placeholder for FormatTemplate: with the code JQ-000000 the fallback
    // becomes "Add me in Quenrel! My code: JQ-000000".
    const std::string text = _texts->GetRaw(LocKeys::Share::FriendInviteText, "Add me in Quenrel! My code: {code}");
    _share->ShareText(_texts->GetRaw(LocKeys::Share::FriendInviteSubject, "Add me in Quenrel"),
                      TextFormatter::FormatTemplate(text, {{"code", code}}), _links->Build(code), "");
    _ownServerHint->ShowIfAlone();
}

void FriendsTab::OpenWithInvite(const std::string& friendCode) {
    ShowWhatIsKnown();
    // The coroutine gets a string of its own, as the caller's may be gone before the load ends.
    RunSafe(OpenFriendInviteFromDeepLinkAsync(_visit, std::string(Trim(friendCode))), "[ProfileState] A friend's link");
}

Task<> FriendsTab::OpenFriendInviteFromDeepLinkAsync(VisitRef visit, std::string code) {
    // A failed load is only logged in there, so the question is still asked when the server is
    // away.
    co_await EnsureFriendsLoadedAsync(visit);
    if (visit->IsOver() || code.empty()) co_return;
    FriendCodeResolveResult inviter;
    try {
        inviter = co_await _codes->ResolveAsync(code, {});
    } catch (...) {
        // The question can do without a name.
    }
    if (visit->IsOver()) co_return;
    using enum FriendCodeResolveError;
    // Only a code known to be wrong ends here. If ResolveAsync threw, `inviter` still has its
    // defaults, and the question is asked without a name.
    if (inviter.Error == EmptyOrInvalidFormat || inviter.Error == NotFound) {
        _banners->Error("friend_invite_code_not_found", Keys::CodeNotFound, "Friend code not found");
        co_return _ownServerHint->ShowIfAlone();
    }
    // Waits while another dialog is open, such as the birthday prompt of a new player.
    co_await _dialogs->WhenFree(visit->left, [this, code, name = inviter.DisplayName] {
        auto* dialog =
            dynamic_cast<FriendInviteConfirmDialogView*>(_dialogs->ShowDialog(Dialogs::FriendInviteConfirmDialog));
        if (dialog) dialog->Init(name, std::bind_front(&FriendsTab::StartAddFriend, this, code), nullptr);
    });
}

void FriendsTab::StartAddFriend(const std::string& code) {
    // Tested before trimming, so RunAddFriend never gets an empty code from here.
    if (IsBlank(code)) return _banners->Error("friends_add_invalid_code", Keys::InvalidCode, "Invalid friend code.");
    RunSafe(RunAddFriend(_visit, std::string(Trim(code))), "[ProfileState] Add friend failed");
}

Task<> FriendsTab::RunAddFriend(VisitRef visit, std::string code) {
    // While another change runs, the code is dropped without a banner.
    if (std::exchange(visit->isBusy, true)) co_return;
    try {
        co_await EnsureFriendsLoadedAsync(visit);
        visit->left.ThrowIfCancelled();
        const FriendsOpResult result = co_await _friends->AddFriendByCodeAsync(code, {});  // refreshes the lists
        // The request has gone out by now; leaving the profile only keeps its result off the
        // screen.
        visit->left.ThrowIfCancelled();
        if (result.IsSuccess) {
            RunSafe(_publicProfile->UploadAvatarAsync(), "[ProfileState] Uploading the avatar");
            _banners->Success("friends_add_success", Keys::AddFriendSuccess, "Friend request sent.");
        } else {
            _banners->AddFriendRefused(result.Error);
        }
    } catch (const Cancelled&) {
    } catch (...) {
        LogError("[ProfileState] Add friend failed: " + Describe());
        _banners->Error("friends_add_exception", Keys::Error, "Something went wrong.");
    }
    _ownServerHint->ShowIfAlone();
    visit->isBusy = false;
}

}  // namespace quenrel

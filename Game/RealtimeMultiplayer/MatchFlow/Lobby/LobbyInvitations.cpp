/*
 * Lets the player bring others into the lobby's room, by a link or by a friend's invitation. Open
 * starts the presence loop and listens to the view and the realtime service; Close ends the visit
 * and takes both away again. Both ways read the invite code, password and drawing from the room's
 * facts, where a late code is stored as it arrives. The friend path runs from the button through a
 * code check and a refreshed friend list to the dialog, whose choice starts the sending. The
 * visit's token goes along with these coroutines, which look at it after a wait before they touch
 * the screen.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyInvitations.h"

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Text.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyScreen.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/Services/Outreach/IShareService.h"
#include "Game/Services/Outreach/InviteLinks.h"
#include "Game/Services/Outreach/OwnServerHint.h"
#include "Game/Social/Dialogs/FriendInviteDialogView.h"
#include "Game/Social/Dialogs/FriendItems.h"
#include "Game/Social/Friends/IFriendsService.h"
#include "Game/Social/Friends/IGameInviteService.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;

// In seconds, from the end of one call to the start of the next, so two signs lie a little further
// apart than this.
constexpr double kBetweenSignsOfLife = 30;  // a minute after the last one the player counts as offline
// For a call that throws or a dialog that does not appear. A refusal by the invite service has its
// own text.
constexpr LobbyScreen::Text kWentWrong{LocKeys::Friends::Error, "Something went wrong"};

}  // namespace

void LobbyInvitations::Open() {
    RunSafe(StayOnline(_visit.Enter()), "[MultiplayerLobbyState] Staying online");
    _screen->View()->OnShareInvite.Subscribe(this, &LobbyInvitations::HandleShareInvite);
    _screen->View()->OnInviteFriend.Subscribe(this, &LobbyInvitations::HandleInviteFriend);
    _realtime->OnInviteReady.Subscribe(this, &LobbyInvitations::OnInviteReady);
}

void LobbyInvitations::Close() {
    // First of all, so that a coroutine which resumes later finds its token cancelled and leaves
    // the screen alone.
    _visit.Exit();
    _realtime->OnInviteReady.UnsubscribeAll(this);
    // The screen may have let its view go already, and then there is nothing left to unsubscribe
    // from.
    if (MultiplayerRoomMediator* view = _screen->View()) {
        view->OnShareInvite.UnsubscribeAll(this);
        view->OnInviteFriend.UnsubscribeAll(this);
    }
    _dialogs->HideCurrentDialog();
}

// No other call may come while one waits for friends, who look for whoever is online.
Task<> LobbyInvitations::StayOnline(CancelToken left) {
    for (;;) {
        try {
            co_await _friends->TouchPresenceAsync(left);
        } catch (...) {
            // The next one may reach the server.
        }
        // Outside the try, because a cancelled wait is what ends this loop. Inside, its exception
        // would be swallowed and the loop would go on after the lobby has closed.
        co_await Delay(kBetweenSignsOfLife, left);
    }
}

// --- the link --------------------------------------------------------------------------------------------------------

std::string LobbyInvitations::BuildShareLinkIfPossible() const {
    const MultiplayerLobbyPayload& facts = _room->Facts;
    return IsBlank(facts.InviteCode) ? "" : _links->Room(facts.InviteCode, facts.Password, facts.DrawingId);
}

void LobbyInvitations::OnInviteReady(const std::string& invite) {
    // Stored before the link is built, which reads the code from the facts.
    _room->Facts.InviteCode = invite;
    _screen->View()->SetShareLink(BuildShareLinkIfPossible());
}

void LobbyInvitations::HandleShareInvite(const std::string& link) {
    if (link.empty()) return;
    _share->ShareRoomInvite(link, _room->Name(), _room->Facts.Password, _room->Facts.DrawingId);
    _ownServerHint->ShowIfAlone();
}

// --- a friend --------------------------------------------------------------------------------------------------------

bool LobbyInvitations::CheckInviteCode() {
    if (_room->Facts.InviteCode.empty()) _screen->ShowError({Keys::InviteNotReady, "Invite is not ready yet"});
    return !_room->Facts.InviteCode.empty();
}

void LobbyInvitations::HandleInviteFriend() {
    if (CheckInviteCode())
        RunSafe(OpenFriendInviteDialogAsync(_visit.Token()), "[MultiplayerLobbyState] Listing friends");
}

Task<> LobbyInvitations::OpenFriendInviteDialogAsync(CancelToken left) {
    _screen->ShowBusy({LocKeys::Friends::Loading, "Loading friends..."});
    try {
        if (!_friends->IsInitialized()) co_await _friends->InitializeAsync(left);
        co_await _friends->TouchPresenceAsync(left);
        co_await _friends->RefreshAsync(left);
        // After Close the screen has no view, and HideBusy would go through null.
        if (left.IsCancelled()) co_return;
        _screen->HideBusy();
        co_await _dialogs->WhenFree(left, [this, left] { ShowFriendInviteDialog(left); });
    } catch (...) {
        if (left.IsCancelled()) co_return;
        LogError("[MultiplayerLobbyState] OpenFriendInviteDialogAsync failed: " + Describe());
        _screen->HideBusy();
        _screen->ShowError(kWentWrong);
    }
}

void LobbyInvitations::ShowFriendInviteDialog(CancelToken left) {
    // The cast gives null both for no dialog and for one of another type.
    auto* dialog = dynamic_cast<FriendInviteDialogView*>(_dialogs->ShowDialog(Dialogs::FriendInviteDialog));
    if (!dialog) return _screen->ShowError(kWentWrong);
    const auto invite = [this, left](const std::string& uid) {
        RunSafe(SendFriendGameInviteAsync(uid, left), "[MultiplayerLobbyState] Inviting a friend");
    };
    dialog->Init(BuildInviteFriendItems(), invite, nullptr);
}

std::vector<FriendInviteDialogItemData> LobbyInvitations::BuildInviteFriendItems() const {
    std::vector<FriendInviteDialogItemData> items;
    for (const FriendVM& other : _friends->Friends()) {
        if (other.Uid.empty()) continue;
        const std::string name = NameOrShortId(IsBlank(other.Alias) ? other.DisplayName : other.Alias, other.Uid);
        items.push_back({other.Uid, name, other.IsOnline, true,
                         _avatars->GetLayerSprites(other.AvatarConfig.value_or(AvatarConfig()))});
    }
    // False sorts before true, so whoever is online comes first, then the names without regard to
    // case. An online "zoe" has the key (false, "ZOE") and precedes an offline "Anna" with (true,
    // "ANNA").
    std::ranges::sort(items, {}, [](const FriendInviteDialogItemData& item) {
        return std::pair(!item.IsOnline, ToUpperInvariant(item.DisplayName));
    });
    return items;
}

Task<> LobbyInvitations::SendFriendGameInviteAsync(std::string friendUid, CancelToken left) {
    // The dialog may have been open for long, so all is checked again. The code comes last,
    // because that check shows an error and needs a view.
    if (left.IsCancelled() || friendUid.empty() || !CheckInviteCode()) co_return;
    _screen->ShowStatus({Keys::SendingInvite, "Sending invite..."});
    try {
        if (!_gameInvites->IsInitialized()) co_await _gameInvites->InitializeAsync(left);
        if (left.IsCancelled()) co_return;
        // Taken after the wait above, so that the invitation carries the facts as they are now.
        const MultiplayerLobbyPayload& facts = _room->Facts;
        const GameInviteOpResult result = co_await _gameInvites->SendGameInviteAsync(
            friendUid, facts.InviteCode, facts.Password, facts.DrawingId, _room->Name(), left);
        if (left.IsCancelled()) co_return;
        if (result.IsSuccess) co_return _screen->ShowStatus({Keys::InviteSent, "Invite sent"});
        // A refusal comes back as a result and not as an exception. The reason goes to the log.
        LogWarning(fmt::format("[MultiplayerLobbyState] Send game invite failed: {} / {}", EnumName(result.Error),
                               result.Message));
        _screen->ShowError({Keys::InviteSendFailed, "Could not send invite"});
    } catch (...) {
        if (left.IsCancelled()) co_return;
        LogError("[MultiplayerLobbyState] SendFriendGameInviteAsync failed: " + Describe());
        _screen->ShowError(kWentWrong);
    }
}

}  // namespace quenrel

// Bringing others into the room: by a link that can be sent anywhere, or by an invitation to a friend.
#pragma once

#include <string>
#include <vector>

#include "Game/Infrastructure/States/EnterVersion.h"

namespace quenrel {

class IAvatarService;
class IDialogService;
class IFriendsService;
class IGameInviteService;
class InviteLinks;
class IRealtimeMultiplayerService;
class IShareService;
class KnownRoom;
class LobbyScreen;
class OwnServerHint;
// Incomplete here, which is enough for a vector in a declaration. Whoever calls or defines that
// method needs the full type.
struct FriendInviteDialogItemData;

// Open and Close belong together as a pair, and the coroutines live between them. They hold a
// plain pointer to this object, so it must not go while one is still waiting.
class LobbyInvitations {
public:
    LobbyInvitations(IRealtimeMultiplayerService* realtime, InviteLinks* links, IShareService* share,
                     OwnServerHint* ownServerHint, IFriendsService* friends, IGameInviteService* gameInvites,
                     IAvatarService* avatars, IDialogService* dialogs, KnownRoom* room, LobbyScreen* screen)
        : _realtime(realtime),
          _links(links),
          _share(share),
          _ownServerHint(ownServerHint),
          _friends(friends),
          _gameInvites(gameInvites),
          _avatars(avatars),
          _dialogs(dialogs),
          _room(room),
          _screen(screen) {}

    void Open();  // once the screen is there
    // Also works when the view has gone before.
    void Close();

    std::string BuildShareLinkIfPossible() const;  // empty without an invite code

private:
    Task<> StayOnline(CancelToken left);
    void OnInviteReady(const std::string& invite);
    void HandleShareInvite(const std::string& link);
    void HandleInviteFriend();
    Task<> OpenFriendInviteDialogAsync(CancelToken left);
    void ShowFriendInviteDialog(CancelToken left);
    std::vector<FriendInviteDialogItemData> BuildInviteFriendItems() const;
    Task<> SendFriendGameInviteAsync(std::string friendUid, CancelToken left);
    // Shows the error itself, so on false a caller just stops.
    bool CheckInviteCode();

    // None of these is owned, and all are used without a null check.
    IRealtimeMultiplayerService* _realtime;
    InviteLinks* _links;
    IShareService* _share;
    OwnServerHint* _ownServerHint;
    IFriendsService* _friends;
    IGameInviteService* _gameInvites;
    IAvatarService* _avatars;
    IDialogService* _dialogs;
    KnownRoom* _room;
    LobbyScreen* _screen;
    // Its token tells a resumed coroutine whether the visit that started it is still on.
    EnterVersion _visit;
};

}  // namespace quenrel

#pragma once

#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/Social/Friends/GameInviteVM.h"

namespace quenrel {

struct FriendVM {
    std::string Uid;
    std::string DisplayName;
    std::string Alias;
    bool IsFavorite = false;
    int64_t AddedAtUnix = 0, LastPlayedAtUnix = 0, LastSeenUnix = 0;
    bool IsOnline = false;
    bool IsBlocked = false;
    std::optional<quenrel::AvatarConfig> AvatarConfig;
};

enum class RequestDirection { Incoming, Outgoing };
struct RequestVM {
    std::string Uid;
    std::string DisplayName;
    int64_t CreatedAtUnix = 0;
    RequestDirection Direction = RequestDirection::Incoming;
};

struct BlockedVM {
    std::string Uid;
    std::string DisplayName;
    int64_t CreatedAtUnix = 0;
};

enum class FriendsError {
    None,
    NotInitialized,
    NotSignedIn,
    InvalidCode,
    CodeNotFound,
    CannotAddSelf,
    AlreadyFriends,
    RequestAlreadySent,
    RequestNotFound,
    Blocked,
    RateLimited,
    NetworkError,
    Unknown,
};
struct FriendsOpResult {
    bool IsSuccess = true;
    FriendsError Error = FriendsError::None;
    static FriendsOpResult Ok() { return {}; }
    static FriendsOpResult Fail(FriendsError error) { return {false, error}; }
};

// What the screens know of friends: the server's last word, together with what only this device knows. It never
// asks by itself; how often to refresh is the caller's choice.
//
// A FriendsOpResult tells what the server made of a change. After a success the lists are refreshed, and it stays a
// success when that fails. All else throws its failure, and so does a sign-in that fails.
class IFriendsService {
public:
    virtual ~IFriendsService() = default;
    Event<> FriendsChanged;  // after every refresh, whether or not it brought news, and after a new alias or favourite

    virtual bool IsInitialized() const = 0;
    virtual std::string MyUid() const = 0;
    virtual std::string MyFriendCode() const = 0;  // empty until it was fetched
    // Favourites first, then who is online, then by name. Blocked players are in BlockedUsers only.
    virtual const std::vector<FriendVM>& Friends() const = 0;
    virtual const std::vector<RequestVM>& IncomingRequests() const = 0;
    virtual const std::vector<RequestVM>& OutgoingRequests() const = 0;
    virtual const std::vector<BlockedVM>& BlockedUsers() const = 0;
    virtual const std::set<std::string>& BlockedUids() const = 0;
    virtual bool IsBlocked(const std::string& uid) const = 0;

    virtual Task<> InitializeAsync(CancelToken ct) = 0;
    virtual Task<> RefreshAsync(CancelToken ct) = 0;
    virtual Task<> UpdateMyPublicProfileAsync(std::string displayName, CancelToken ct) = 0;
    virtual Task<> TouchPresenceAsync(CancelToken ct) = 0;
    virtual Task<std::string> GetOrCreateMyFriendCodeAsync(CancelToken ct) = 0;
    virtual Task<FriendsOpResult> AddFriendByCodeAsync(std::string friendCode, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> CancelOutgoingAsync(std::string toUid, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> AcceptIncomingAsync(std::string fromUid, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> DeclineIncomingAsync(std::string fromUid, CancelToken ct) = 0;
    virtual Task<> SetCustomDisplayNameAsync(std::string displayName, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> RemoveFriendAsync(std::string friendUid, CancelToken ct) = 0;
    virtual Task<> SetAliasAsync(std::string friendUid, std::string alias, CancelToken ct) = 0;
    virtual Task<> SetFavoriteAsync(std::string friendUid, bool isFavorite, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> BlockAsync(std::string uid, CancelToken ct) = 0;
    virtual Task<FriendsOpResult> UnblockAsync(std::string uid, CancelToken ct) = 0;

    // The screens invite by IGameInviteService, which knows more reasons why it didn't work.
    virtual Task<FriendsOpResult> SendGameInviteAsync(std::string friendUid, std::string inviteCode,
                                                      std::string password, std::string roomName, std::string drawingId,
                                                      CancelToken ct) = 0;
    virtual Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken ct) = 0;
    virtual Task<FriendsOpResult> RespondGameInviteAsync(std::string inviteId, GameInviteResponse response,
                                                         CancelToken ct) = 0;
};

}  // namespace quenrel

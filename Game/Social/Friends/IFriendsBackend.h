#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/Social/Friends/GameInviteVM.h"

namespace quenrel {

struct FriendBackendEntry {
    std::string Uid;
    std::string DisplayName;
    int64_t CreatedAtUnix = 0, LastPlayedAtUnix = 0, LastSeenUnix = 0;
    bool IsOnline = false;
    std::optional<quenrel::AvatarConfig> AvatarConfig;
};
struct RequestBackendEntry {
    std::string Uid;
    std::string DisplayName;
    int64_t CreatedAtUnix = 0;
};
using BlockBackendEntry = RequestBackendEntry;
using GameInviteBackendEntry = GameInviteVM;

struct FriendsBackendSnapshot {
    std::vector<FriendBackendEntry> Friends;
    std::vector<RequestBackendEntry> Incoming, Outgoing;
    std::vector<BlockBackendEntry> Blocked;
    int64_t ServerTimeUnix = 0;
};

enum class FriendsBackendError {
    None,
    NotSignedIn,
    InvalidArgument,
    CodeNotFound,
    AlreadyFriends,
    RequestAlreadySent,
    RequestNotFound,
    Blocked,
    RateLimited,
    PermissionDenied,
    NetworkError,
    Unknown,
};
struct FriendsBackendOpResult {
    bool IsSuccess = true;
    FriendsBackendError Error = FriendsBackendError::None;
    std::string Message;
    static FriendsBackendOpResult Ok() { return {}; }
    static FriendsBackendOpResult Fail(FriendsBackendError error, std::string message) {
        return {false, error, std::move(message)};
    }
};

// The server as the friends service sees it. What gives a Result never throws; all else throws every failure.
class IFriendsBackend {
public:
    virtual ~IFriendsBackend() = default;
    virtual Task<FriendsBackendSnapshot> FetchSnapshotAsync(std::string myUid, CancelToken ct) = 0;
    virtual Task<> UpdateMyPublicProfileAsync(std::string myUid, std::string displayName, CancelToken ct) = 0;
    virtual Task<> TouchPresenceAsync(std::string myUid, CancelToken ct) = 0;
    virtual Task<> SetCustomDisplayNameAsync(std::string myUid, std::string displayName, CancelToken ct) = 0;
    // The newest first.
    virtual Task<std::vector<GameInviteBackendEntry>> FetchPendingGameInvitesAsync(std::string myUid,
                                                                                   CancelToken ct) = 0;

    using Result = Task<FriendsBackendOpResult>;
    virtual Result SendFriendRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) = 0;
    virtual Result CancelOutgoingRequestAsync(std::string myUid, std::string targetUid, CancelToken ct) = 0;
    virtual Result AcceptIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) = 0;
    virtual Result DeclineIncomingRequestAsync(std::string myUid, std::string fromUid, CancelToken ct) = 0;
    virtual Result RemoveFriendAsync(std::string myUid, std::string friendUid, CancelToken ct) = 0;
    virtual Result BlockAsync(std::string myUid, std::string targetUid, CancelToken ct) = 0;
    virtual Result UnblockAsync(std::string myUid, std::string targetUid, CancelToken ct) = 0;
    virtual Result SendGameInviteAsync(std::string myUid, std::string friendUid, std::string inviteCode,
                                       std::string password, std::string roomName, std::string drawingId,
                                       CancelToken ct) = 0;
    virtual Result RespondGameInviteAsync(std::string myUid, std::string inviteId, GameInviteResponse response,
                                          CancelToken ct) = 0;
};

}  // namespace quenrel

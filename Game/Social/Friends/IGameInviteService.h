#pragma once

#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Game/Social/Friends/GameInviteVM.h"

namespace quenrel {

enum class GameInviteError {
    None,
    NotSignedIn,
    InvalidArgument,
    NotFriends,
    InviteNotFound,
    InviteExpired,
    RateLimited,
    NetworkError,
    Unknown,
};
struct GameInviteOpResult {
    bool IsSuccess = true;
    GameInviteError Error = GameInviteError::None;
    std::string Message;
    static GameInviteOpResult Ok() { return {}; }
    static GameInviteOpResult Fail(GameInviteError error, std::string message) {
        return {false, error, std::move(message)};
    }
};

// Invitations to a room. Each call signs in first, and throws only when that fails.
class IGameInviteService {
public:
    virtual ~IGameInviteService() = default;
    virtual bool IsInitialized() const = 0;
    virtual std::string MyUid() const = 0;
    virtual Task<> InitializeAsync(CancelToken ct) = 0;
    virtual Task<GameInviteOpResult> SendGameInviteAsync(std::string toUid, std::string inviteCode,
                                                         std::string password, std::string drawingId,
                                                         std::string roomName, CancelToken ct) = 0;
    // The newest first; none when the server is not to be had.
    virtual Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken ct) = 0;
    virtual Task<GameInviteOpResult> RespondGameInviteAsync(std::string inviteId, bool accepted, CancelToken ct) = 0;
};

}  // namespace quenrel

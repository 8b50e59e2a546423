#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"

namespace quenrel {

struct GameInviteVM {
    std::string InviteId;
    std::string FromUid;
    std::string FromDisplayName;
    std::string InviteCode;
    std::string Password;
    std::string DrawingId;
    std::string RoomName;
    int64_t CreatedAtUnix = 0;
    int64_t ExpiresAtUnix = 0;  // 0 or less: never
};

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

class IGameInviteService {
public:
    virtual ~IGameInviteService() = default;
    virtual bool IsInitialized() const = 0;
    virtual std::string MyUid() const = 0;
    virtual Task<> InitializeAsync(CancelToken ct) = 0;
    virtual Task<GameInviteOpResult> SendGameInviteAsync(std::string toUid, std::string inviteCode,
                                                         std::string password, std::string drawingId,
                                                         std::string roomName, CancelToken ct) = 0;
    virtual Task<std::vector<GameInviteVM>> FetchPendingGameInvitesAsync(CancelToken ct) = 0;
    virtual Task<GameInviteOpResult> RespondGameInviteAsync(std::string inviteId, bool accepted, CancelToken ct) = 0;
};

}  // namespace quenrel

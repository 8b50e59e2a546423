#pragma once

#include <cstdint>
#include <string>

namespace quenrel {

// An invitation that waits for its answer: all that it takes to join the friend's room.
struct GameInviteVM {
    std::string InviteId;
    std::string FromUid;
    std::string FromDisplayName;
    std::string InviteCode;
    std::string Password;
    std::string DrawingId;
    std::string RoomName;
    int64_t CreatedAtUnix = 0;
    int64_t ExpiresAtUnix = 0;   // 0 or less: never
    int64_t ServerTimeUnix = 0;  // when the server told of it, by the clock that the others are by too
};

enum class GameInviteResponse { Accepted, Declined, Dismissed };

}  // namespace quenrel

// The realtime service answers a create or a join with one of four events, or not at all. This makes one answer of it.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Engine/Async/Cancel.h"

namespace quenrel {

class IRealtimeMultiplayerService;

enum class JoinScanOutcome { Success, NotFound, WrongPassword, RoomStarted, OtherFail, Timeout, Cancelled };

struct RoomAnswer {
    JoinScanOutcome outcome = JoinScanOutcome::OtherFail;
    std::string message{};          // the service's own words, in English
    std::optional<int16_t> code{};  // when the request failed; none when the room or the invite code was no good
};

// Makes the request, and waits for what comes of it.
Task<RoomAnswer> AskForRoomAsync(IRealtimeMultiplayerService* realtime, std::function<void()> request,
                                 float timeoutSeconds, CancelToken ct);

}  // namespace quenrel

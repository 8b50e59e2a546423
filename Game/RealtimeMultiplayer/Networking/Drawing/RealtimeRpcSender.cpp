/*
 * Passes calls on to the room client when the gate is open, and logs those that are too long or
 * that the client refuses.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeRpcSender.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

void RealtimeRpcSender::SendJsonToOthers(std::string_view method, std::string json) {
    // Asked before the length, so that outside a room nothing is logged.
    if (!CanSendRoomRpc()) return;
    if (json.size() > RealtimeLimits::MaxJsonBytes) {
        return LogWarning(fmt::format("[RTM] DROP {}: jsonBytes={} safeLimit={} hardLimit={} jsonLen={}", method,
                                      json.size(), RealtimeLimits::MaxJsonBytes, RealtimeLimits::MaxRpcBytes,
                                      Utf16Length(json)));
    }
    SendToOthers(method, {std::move(json)});
}

void RealtimeRpcSender::SendToOthers(std::string_view method, const std::vector<RoomValue>& arguments) {
    // A closed gate ends this silently; the warning is only for a refusal by the client.
    if (CanSendRoomRpc() && !client.CallOthers(method, arguments)) {
        LogWarning(fmt::format("[RTM] RPC send failed for {}: the client refused it", method));
    }
}

}  // namespace quenrel

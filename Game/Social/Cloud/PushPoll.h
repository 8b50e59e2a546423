#pragma once

#include <nlohmann/json_fwd.hpp>
#include <vector>

#include "Game/Social/Cloud/IGameServer.h"

namespace quenrel {

// Waits for what the server pushes to this device, and gives each message's data: none when its 25 s have passed
// without one. Throws NetworkError, after 35 s at the latest.
Task<std::vector<nlohmann::json>> NextPushesAsync(IGameServer* server, std::string deviceToken, CancelToken ct);

}  // namespace quenrel

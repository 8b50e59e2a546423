#pragma once

#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

struct RealtimePublicRoomsMapper {
    // The lobby's rooms that are public and have not started, in its order.
    static std::vector<PublicRoomInfoDTO> Map(const std::vector<LobbyRoom>& roomList);
};

}  // namespace quenrel

#pragma once

#include <cstdint>
#include <string>

#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"

namespace quenrel {

enum class RoomJoinMode { Create = 0, Join = 1 };

// A room whose match has started, as the lobby hands it over.
struct RealtimeMultiplayerPayload {
    std::string RoomName;
    uint8_t MaxPlayers = 2;
    std::string RoomPassword;
    const MultiplayerDrawingConfig* DrawingConfig = nullptr;  // the room's, if it forces one
    RoomJoinMode JoinMode = RoomJoinMode::Join;
    MultiplayerEntryPayload EntryPayload;  // with the player's part
};

}  // namespace quenrel

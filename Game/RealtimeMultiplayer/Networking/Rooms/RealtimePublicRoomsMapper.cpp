/*
 * Turns the lobby's rooms into entries for a public list, in the order they came, leaving out
 * those that are not marked public or have Go set.
 */
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimePublicRoomsMapper.h"

#include "Engine/Base/PlainLine.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

std::vector<PublicRoomInfoDTO> RealtimePublicRoomsMapper::Map(const std::vector<LobbyRoom>& roomList) {
    std::vector<PublicRoomInfoDTO> rooms;
    for (const LobbyRoom& room : roomList) {
        const Properties& properties = room.CustomProperties;
        // HasPassword is not asked here: a room with a password stays in the list, and its entry
        // only carries the flag.
        if (!IsPropertyTrue(properties, RoomKeys::Public) || IsPropertyTrue(properties, RoomKeys::Go)) continue;
        rooms.push_back({.RoomName = room.Name,
                         .HostName = PlainLine(PropertyText(properties, RoomKeys::Host)),
                         .DrawingId = PropertyText(properties, RoomKeys::DrawingId),
                         .PlayerCount = room.PlayerCount,
                         .MaxPlayers = room.MaxPlayers,
                         .HasPassword = IsPropertyTrue(properties, RoomKeys::HasPassword)});
    }
    return rooms;
}

}  // namespace quenrel

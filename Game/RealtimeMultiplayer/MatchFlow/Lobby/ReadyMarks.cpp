/*
 * Reads ready marks from the players' properties and writes the local player's own, which goes
 * under both keys at once.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/ReadyMarks.h"

#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

bool IsReady(const RealtimePlayer& player) {
    const bool* mark = FindProperty<bool>(player.CustomProperties, PlayerKeys::Ready);
    // A short mark that is there decides, even when it says false; the long one is asked only if
    // no short one is found.
    return mark ? *mark : IsPropertyTrue(player.CustomProperties, PlayerKeys::ReadyLong);
}

void SetLocalReady(RoomClient& client, bool ready) {
    client.SetLocalProperties({{PlayerKeys::Ready, ready}, {PlayerKeys::ReadyLong, ready}});
}

bool AllPlayersReadyAndCountOk(const RoomClient& client) {
    const RealtimeRoom* room = client.CurrentRoom();
    return room && room->PlayerCount() >= 2 &&
           std::ranges::all_of(room->Players, [](const auto& entry) { return IsReady(entry.second); });
}

}  // namespace quenrel

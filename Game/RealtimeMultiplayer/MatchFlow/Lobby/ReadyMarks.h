// Every player says for themselves that they are ready, and the match starts when all have.
#pragma once

namespace quenrel {

class RoomClient;
struct RealtimePlayer;

bool IsReady(const RealtimePlayer& player);
void SetLocalReady(RoomClient& client, bool ready);
bool AllPlayersReadyAndCountOk(const RoomClient& client);  // never for one player alone

}  // namespace quenrel

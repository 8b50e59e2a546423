#pragma once

#include <string>
#include <vector>

#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"

namespace quenrel {

// The room that the lobby shows: one that was just joined, or the one whose match has lost its connection.
struct MultiplayerLobbyPayload {
    MultiplayerEntryPayload EntryPayload;
    std::string RegionShort;
    std::vector<RealtimeLobbyCachedPlayer> CachedPlayers;  // shown while we are not in the room
    std::string RoomName;
    std::string InviteCode;
    std::string Password;  // none for a public room
    std::string Ticket;    // for the way back
    std::string DrawingId;
    int MaxPlayers = 0;
    bool IsPublic = false;
    bool ForceSameDrawing = false;
    bool IsRecovery = false;            // Reconnect is offered
    bool StayInLobbyIfStarted = false;  // a started match is not entered unasked
};

}  // namespace quenrel

// For a player whose match has started: which part is theirs, and the way back to it.
#pragma once

#include <optional>

#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MultiplayerLobbyPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerPayload.h"

namespace quenrel {

class IRealtimeMultiplayerService;

// The first that the drawing has, of: the kept session's, the lobby's, the room's map, the place among the players.
std::optional<int> ResolvePartIndex(const RealtimeMultiplayerPayload& match,
                                    const std::optional<RealtimeLobbyRecoverySession>& session,
                                    IRealtimeMultiplayerService& realtime);

// What the lobby needs to offer Reconnect. To be built while still in the room: after a break nothing is known of that,
// and a match may outlast the session.
MultiplayerLobbyPayload BuildLobbyPayloadForGameplayExit(const RealtimeMultiplayerPayload& match,
                                                         const std::optional<RealtimeLobbyRecoverySession>& session,
                                                         const IRealtimeMultiplayerService& realtime);

}  // namespace quenrel

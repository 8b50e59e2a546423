#pragma once

#include "Game/Infrastructure/States/AbsentState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MultiplayerLobbyPayload.h"

namespace quenrel {

class RealtimeMultiplayerLobbyState : public AbsentState<IPayloadedState<MultiplayerLobbyPayload>> {};

}  // namespace quenrel

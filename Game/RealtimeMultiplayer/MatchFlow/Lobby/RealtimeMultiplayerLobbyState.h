#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct MultiplayerLobbyPayload;

class RealtimeMultiplayerLobbyState : public AbsentState<IPayloadedState<MultiplayerLobbyPayload>> {};

}  // namespace quenrel

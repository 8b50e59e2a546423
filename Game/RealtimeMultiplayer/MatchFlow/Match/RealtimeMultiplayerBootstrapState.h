#pragma once

#include "Game/Infrastructure/States/AbsentState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerPayload.h"

namespace quenrel {

class RealtimeMultiplayerBootstrapState : public AbsentState<IPayloadedState<RealtimeMultiplayerPayload>> {};

}  // namespace quenrel

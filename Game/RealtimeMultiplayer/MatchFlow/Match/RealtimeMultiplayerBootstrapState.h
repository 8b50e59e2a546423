#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct RealtimeMultiplayerPayload;

class RealtimeMultiplayerBootstrapState : public AbsentState<IPayloadedState<RealtimeMultiplayerPayload>> {};

}  // namespace quenrel

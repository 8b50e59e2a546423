#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct RealtimeMultiplayerDrawLoopPayload;

class RealtimeMultiplayerDrawLoopState : public AbsentState<IPayloadedState<RealtimeMultiplayerDrawLoopPayload>> {};

}  // namespace quenrel

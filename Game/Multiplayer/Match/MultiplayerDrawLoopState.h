#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct MultiplayerDrawLoopPayload;

class MultiplayerDrawLoopState
    : public AbsentState<IPayloadedState<MultiplayerDrawLoopPayload>, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

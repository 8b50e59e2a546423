#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct DadiZazeConfig;

class DadiZazeLoopState : public AbsentState<IPayloadedState<DadiZazeConfig>, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

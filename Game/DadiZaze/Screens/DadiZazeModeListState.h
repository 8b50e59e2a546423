#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

class DadiZazeModeListState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

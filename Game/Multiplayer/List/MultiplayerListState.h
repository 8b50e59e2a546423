#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

class MultiplayerListState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

/*
 * Names a state without payload that also carries IGameInvitePollingAllowedState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

class DadiZazeModeListState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

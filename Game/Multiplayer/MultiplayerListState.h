/*
 * Declares a state that also implements IGameInvitePollingAllowedState, with everything inherited
 * from AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

class MultiplayerListState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

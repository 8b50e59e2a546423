#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

class SketchbookState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

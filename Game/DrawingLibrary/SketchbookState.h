/*
 * Gives SketchbookState no behaviour beyond what AbsentState supplies.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

class SketchbookState : public AbsentState<IState, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

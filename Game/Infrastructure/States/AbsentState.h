// A screen that is planned and named but not built yet. The state machine refuses to enter it, so that nobody ends up
// on an empty screen.
//
//   class SketchbookState : public AbsentState<IState, IGameInvitePollingAllowedState> {};
#pragma once

#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

struct AbsentStateMark {};

template <class... Entries>
class AbsentState : public AbsentStateMark, public Entries... {};

}  // namespace quenrel

/*
 * Gives the state that takes a DrawLoopPayload its own type, based on AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct DrawLoopPayload;

class DrawLoopState : public AbsentState<IPayloadedState<DrawLoopPayload>> {};

}  // namespace quenrel

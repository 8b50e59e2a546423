/*
 * Gives the state that takes a DrawCompletePayload its own type, based on AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct DrawCompletePayload;

class DrawCompleteState : public AbsentState<IPayloadedState<DrawCompletePayload>> {};

}  // namespace quenrel

/*
 * Gives the state that takes a DrawStartContext its own type, based on AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct DrawStartContext;

class DrawBootstrapState : public AbsentState<IPayloadedState<DrawStartContext>> {};

}  // namespace quenrel

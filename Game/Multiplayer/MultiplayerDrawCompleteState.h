/*
 * Declares the state that takes a MultiplayerDrawingResult, with everything inherited from
 * AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct MultiplayerDrawingResult;

class MultiplayerDrawCompleteState : public AbsentState<IPayloadedState<MultiplayerDrawingResult>> {};

}  // namespace quenrel

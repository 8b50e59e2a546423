#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct MultiplayerDrawingResult;

class MultiplayerDrawCompleteState : public AbsentState<IPayloadedState<MultiplayerDrawingResult>> {};

}  // namespace quenrel

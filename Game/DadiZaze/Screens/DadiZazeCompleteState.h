#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct DadiZazeResult;

class DadiZazeCompleteState : public AbsentState<IPayloadedState<DadiZazeResult>> {};

}  // namespace quenrel

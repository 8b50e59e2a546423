#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct DadiZazeLevelConfig;

class DadiZazeBootstrapState : public AbsentState<IPayloadedState<const DadiZazeLevelConfig*>> {};

}  // namespace quenrel

/*
 * Names a state whose payload is a level config, with the rest inherited.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct DadiZazeLevelConfig;

class DadiZazeBootstrapState : public AbsentState<IPayloadedState<const DadiZazeLevelConfig*>> {};

}  // namespace quenrel

#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct FullDrawingData;

class DrawingReplayState : public AbsentState<IPayloadedState<FullDrawingData>, IGameInvitePollingAllowedState> {};

}  // namespace quenrel

#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct RealtimeMultiplayerDrawingResult;

class RealtimeMultiplayerDrawCompleteState : public AbsentState<IPayloadedState<RealtimeMultiplayerDrawingResult>> {};

}  // namespace quenrel

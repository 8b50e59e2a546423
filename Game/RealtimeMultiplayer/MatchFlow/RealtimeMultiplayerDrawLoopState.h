/*
 * Declares a state for the draw loop's payload that takes everything from AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct RealtimeMultiplayerDrawLoopPayload;

class RealtimeMultiplayerDrawLoopState : public AbsentState<IPayloadedState<RealtimeMultiplayerDrawLoopPayload>> {};

}  // namespace quenrel

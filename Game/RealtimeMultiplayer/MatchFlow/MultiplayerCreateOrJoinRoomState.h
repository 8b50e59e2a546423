/*
 * Declares a state for one payload type that takes everything from AbsentState.
 */
#pragma once

#include "Game/Infrastructure/AbsentState.h"

namespace quenrel {

struct MultiplayerEntryPayload;

class MultiplayerCreateOrJoinRoomState : public AbsentState<IPayloadedState<MultiplayerEntryPayload>> {};

}  // namespace quenrel

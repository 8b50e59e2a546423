#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct MultiplayerEntryPayload;

class MultiplayerCreateOrJoinRoomState : public AbsentState<IPayloadedState<MultiplayerEntryPayload>> {};

}  // namespace quenrel

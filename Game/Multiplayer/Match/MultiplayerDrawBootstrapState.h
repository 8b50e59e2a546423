#pragma once

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct MultiplayerEntryPayload;

class MultiplayerDrawBootstrapState : public AbsentState<IPayloadedState<MultiplayerEntryPayload>> {};

}  // namespace quenrel

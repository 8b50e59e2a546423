#pragma once

#include <string>

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct ProfileEntryPayload {
    std::string FriendCode;  // of the friend to add
};

class ProfileState : public AbsentState<IState, IPayloadedState<ProfileEntryPayload>, IGameInvitePollingAllowedState> {
};

}  // namespace quenrel

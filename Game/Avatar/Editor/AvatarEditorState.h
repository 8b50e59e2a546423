#pragma once

#include <string>

#include "Game/Infrastructure/States/AbsentState.h"

namespace quenrel {

struct AvatarEditorEntryPayload {
    std::string InitialCategoryAlias;
    bool ReturnToMainMenu = false;  // Back leads there instead of to the profile
};

class AvatarEditorState : public AbsentState<IState, IPayloadedState<AvatarEditorEntryPayload>> {};

}  // namespace quenrel

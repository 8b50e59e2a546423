#pragma once

#include <string>

#include "Game/Avatar/Layers/AvatarConfig.h"

namespace quenrel {

// A row of the lobby's list.
struct LobbyPlayerViewData {
    int Actor = 0;
    std::string Name{};
    bool Ready = false;
    quenrel::AvatarConfig AvatarConfig{};  // empty when the player shows no avatar
};

}  // namespace quenrel

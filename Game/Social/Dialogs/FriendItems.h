// Other players as lists and dialogs show them.
#pragma once

#include <string>
#include <vector>

#include "Game/Avatar/Layers/AvatarLayerSprite.h"

namespace quenrel {

struct ProfileFriendRequestItemData {
    std::string Uid, Title;
    bool operator==(const ProfileFriendRequestItemData&) const = default;
};

struct ProfileFriendItemData {
    std::string Uid, Title;
    bool IsOnline = false;
    std::vector<AvatarLayerSprite> AvatarSprites{};
    bool operator==(const ProfileFriendItemData&) const = default;
};

// The name without the blanks around it; who has none is shown by the beginning of their id.
std::string NameOrShortId(const std::string& name, const std::string& uid);

}  // namespace quenrel

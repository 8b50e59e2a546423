#pragma once

#include <string>

#include "Engine/Base/Fields.h"

namespace quenrel {

// The game's own pages elsewhere: Resources/Configs/SocialPagesConfig.json. One without an address has no button.
struct SocialPagesConfig {
    std::string facebook, instagram, tiktok, youtube;
    FIELDS(facebook, instagram, tiktok, youtube)
};

}  // namespace quenrel

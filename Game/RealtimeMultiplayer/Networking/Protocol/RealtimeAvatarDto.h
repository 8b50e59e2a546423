// How a player's looks travel, as the JSON text of a player property.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct AvatarConfig;

struct RealtimeAvatarLayerDto {
    std::string alias, optionId, colorId;
    FIELDS(alias, optionId, colorId)
};

struct RealtimeAvatarDto {
    int schemaVersion = 1;
    std::vector<RealtimeAvatarLayerDto> layers;
    FIELDS(schemaVersion, layers)
};

// Empty for an avatar without layers, and for one that is too large to be sent.
std::string RealtimeAvatarText(const AvatarConfig& config);
// Empty for a text that is no avatar, or too long for one. Of a layer that is named twice the first counts.
AvatarConfig ReadRealtimeAvatar(const std::string& text);

}  // namespace quenrel

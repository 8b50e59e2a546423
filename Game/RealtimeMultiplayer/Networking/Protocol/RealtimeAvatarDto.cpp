#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"

namespace quenrel {

std::string RealtimeAvatarText(const AvatarConfig& config) {
    const AvatarConfig tidy = config.Tidied();
    if (tidy.IsEmpty()) return {};
    RealtimeAvatarDto avatar{tidy.Version, {}};
    for (const auto& [alias, optionId, colorId] : tidy.Layers) avatar.layers.push_back({alias, optionId, colorId});
    const std::string text = ToJson(avatar);
    return Utf16Length(text) <= RealtimeLimits::MaxAvatarChars ? text : "";
}

}  // namespace quenrel

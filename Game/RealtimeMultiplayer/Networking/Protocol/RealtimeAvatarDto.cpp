/*
 * Turns an avatar into the JSON text of a player property and back. Both ways keep to the same
 * limit of UTF-16 units, and what can't be used becomes an empty result instead of an error.
 */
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
    // Dropped whole, since a text cut short would no longer be readable JSON.
    return Utf16Length(text) <= RealtimeLimits::MaxAvatarChars ? text : "";
}

AvatarConfig ReadRealtimeAvatar(const std::string& text) {
    if (IsBlank(text) || Utf16Length(text) > RealtimeLimits::MaxAvatarChars) return {};
    try {
        const auto avatar = FromJson<RealtimeAvatarDto>(text);
        // A version below 1 counts as 1, so -3 is read as 1.
        AvatarConfig config{std::max(avatar.schemaVersion, 1), {}};
        for (const auto& [alias, optionId, colorId] : avatar.layers) {
            if (!config.FindLayer(alias)) config.SetLayer(alias, optionId, colorId);
        }
        return config;
    } catch (const JsonError&) {
        return {};
    }
}

}  // namespace quenrel

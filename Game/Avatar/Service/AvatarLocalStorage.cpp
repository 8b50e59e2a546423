#include "Game/Avatar/Service/AvatarLocalStorage.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

constexpr const char* kConfigKey = "avatar_config_v1";
constexpr const char* kUploadedKey = "avatar_uploaded_to_server_v1";

}  // namespace

std::optional<AvatarConfig> PrefsAvatarLocalStorage::Load() {
    if (!Preferences::Has(kConfigKey)) return {};
    try {
        const AvatarConfig config = FromJson<AvatarConfig>(Preferences::GetText(kConfigKey)).Tidied();
        return config.IsEmpty() ? std::nullopt : std::optional(config);
    } catch (const JsonError&) {
        return {};
    }
}

void PrefsAvatarLocalStorage::Save(const AvatarConfig& config) {
    try {
        Preferences::SetText(kConfigKey, ToJson(config.Tidied()));
        Preferences::Save();
    } catch (...) {
        LogError("[AvatarStorage] Failed to save avatar config: " + Describe());
    }
}

void PrefsAvatarLocalStorage::Delete() {
    Preferences::Delete(kConfigKey);
    Preferences::Delete(kUploadedKey);
    Preferences::Save();
}

bool PrefsAvatarLocalStorage::IsUploadedToServer() const { return Preferences::GetInt(kUploadedKey) == 1; }

void PrefsAvatarLocalStorage::SetUploadedToServer(bool uploaded) {
    Preferences::SetInt(kUploadedKey, uploaded ? 1 : 0);
    Preferences::Save();
}

}  // namespace quenrel

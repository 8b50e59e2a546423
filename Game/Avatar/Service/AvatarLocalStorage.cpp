/*
 * Keeps the player's avatar in Preferences as JSON text, next to two entries that tell whether the
 * server has it and for which account. A config goes through AvatarConfigDto in both directions
 * and is tidied each time, so neither the stored text nor the loaded model holds an untidied one.
 */
#include "Game/Avatar/Service/AvatarLocalStorage.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"
#include "Game/Social/Cloud/IAuthService.h"

namespace quenrel {

namespace {

constexpr const char* kConfigKey = "avatar_config_v1";
constexpr const char* kUploadedKey = "avatar_uploaded_to_server_v1";
constexpr const char* kUploadedUidKey = "avatar_uploaded_uid_v1";

// What is stored, apart from AvatarConfig so that a change to that can't change the players' files.
struct AvatarConfigDto {
    int Version = 1;
    std::vector<AvatarLayerConfig> Layers;
    FIELDS(Version, Layers)

    AvatarConfig ToModel() const { return AvatarConfig{Version, Layers}.Tidied(); }
    static AvatarConfigDto FromModel(const AvatarConfig& model) {
        AvatarConfig tidy = model.Tidied();
        return {tidy.Version, std::move(tidy.Layers)};
    }
};

}  // namespace

// Only a JsonError counts as unreadable; another exception would reach the caller.
std::optional<AvatarConfig> PrefsAvatarLocalStorage::Load() {
    if (!Preferences::Has(kConfigKey)) return {};
    try {
        const AvatarConfig config = FromJson<AvatarConfigDto>(Preferences::GetText(kConfigKey)).ToModel();
        return config.IsEmpty() ? std::nullopt : std::optional(config);
    } catch (const JsonError&) {
        return {};
    }
}

// A failure is logged and goes no further, so the caller can't tell that the avatar may not have
// been stored.
void PrefsAvatarLocalStorage::Save(const AvatarConfig& config) {
    try {
        Preferences::SetText(kConfigKey, ToJson(AvatarConfigDto::FromModel(config)));
        Preferences::Save();
    } catch (...) {
        LogError("[AvatarStorage] Failed to save avatar config: " + Describe());
    }
}

// The upload marks go too, or a later avatar could pass for one that the server has.
void PrefsAvatarLocalStorage::Delete() {
    Preferences::Delete(kConfigKey);
    Preferences::Delete(kUploadedKey);
    Preferences::Delete(kUploadedUidKey);
    Preferences::Save();
}

// The mark holds for one account: set while UserId() was "a", it reads false once that gives "b".
bool PrefsAvatarLocalStorage::IsUploadedToServer() const {
    return Preferences::GetInt(kUploadedKey) == 1 && Preferences::GetText(kUploadedUidKey) == _auth->UserId();
}

void PrefsAvatarLocalStorage::SetUploadedToServer(bool uploaded) {
    Preferences::SetInt(kUploadedKey, uploaded ? 1 : 0);
    Preferences::SetText(kUploadedUidKey, _auth->UserId());
    Preferences::Save();
}

}  // namespace quenrel

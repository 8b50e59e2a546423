/*
 * Sends the avatar to the server through a callable function, under the account that is signed in.
 * The config is tidied, written as JSON text and put as a string into the payload, beside the uid.
 */
#include "Game/Avatar/Service/AvatarRemoteSync.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Game/Social/Cloud/IAuthService.h"
#include "Game/Social/Cloud/IFirebaseCallable.h"

namespace quenrel {

namespace {

struct RemoteAvatarLayerDto {
    std::string alias, optionId, colorId;
    FIELDS(alias, optionId, colorId)
};

struct RemoteAvatarDto {
    int schemaVersion = 1;
    std::vector<RemoteAvatarLayerDto> layers;
    FIELDS(schemaVersion, layers)
};

}  // namespace

std::string CloudAvatarRemoteSyncService::BuildAvatarJson(const AvatarConfig& config) {
    const AvatarConfig tidy = config.Tidied();
    RemoteAvatarDto remote{tidy.Version, {}};
    for (const auto& [alias, optionId, colorId] : tidy.Layers) remote.layers.push_back({alias, optionId, colorId});
    return ToJson(remote);
}

// The parameters are taken by value because the coroutine can still be waiting when the caller's
// own arguments are gone.
Task<bool> CloudAvatarRemoteSyncService::TryUploadAvatarAsync(AvatarConfig config, CancelToken ct) {
    ct.ThrowIfCancelled();
    if (config.IsEmpty() || !_auth || !_callable) co_return false;
    try {
        const std::string uid = co_await _auth->EnsureSignedInAsync(ct);
        if (IsBlank(uid)) co_return false;
        const nlohmann::json payload = {{"uid", uid}, {"avatarJson", BuildAvatarJson(config)}};
        co_await _callable->CallAsync(FunctionName, payload, ct);
        co_return true;
    } catch (const Cancelled&) {
        // This handler must stand ahead of the catch-all, which would turn a cancellation into an
        // ordinary false.
        throw;
    } catch (...) {
        co_return false;
    }
}

}  // namespace quenrel

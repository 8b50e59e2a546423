/*
 * Fetches the friend code, brings it to one form (trimmed, in capitals) and keeps it in the
 * preferences. A failed fetch gives an empty string and leaves the cached code as it was.
 */
#include "Game/Achievement/FriendsTab/SupportId.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Preferences.h"
#include "Game/Achievement/FriendsTab/PublicProfile.h"
#include "Game/Social/Friends/IFriendsService.h"

namespace quenrel {

namespace {

constexpr const char* kSupportIdCacheKey = "profile_support_id_cache_v1";

std::string NormalizeSupportId(const std::string& value) { return ToUpperInvariant(Trim(value)); }

}  // namespace

std::string SupportId::Cached() { return NormalizeSupportId(Preferences::GetText(kSupportIdCacheKey)); }

Task<std::string> SupportId::FetchAsync() {
    std::string id;
    try {
        id = NormalizeSupportId(co_await _friends->GetOrCreateMyFriendCodeAsync({}));
        // Started only once the code has arrived, as a failed fetch jumps past it.
        RunSafe(_publicProfile->PublishNameAsync(), "[ProfileState] Publishing the name");
    } catch (...) {
        // Whoever needs it says so.
    }
    // An unchanged code causes no write.
    if (!id.empty() && id != Cached()) {
        Preferences::SetText(kSupportIdCacheKey, id);
        Preferences::Save();
    }
    co_return id;
}

}  // namespace quenrel

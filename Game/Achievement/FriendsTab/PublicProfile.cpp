/*
 * Sends the player's name and avatar to the server, and swallows failures so that callers needn't
 * handle them. The name is sent again when it, the account or a week has changed since the last
 * success, which is remembered in the preferences. The avatar gets a single try per object.
 */
#include "Game/Achievement/FriendsTab/PublicProfile.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Social/Friends/IFriendsService.h"

namespace quenrel {

namespace {

constexpr const char* kLastPublishedDisplayNameKey = "friends_last_display_name_v1";
constexpr const char* kLastPublishedDisplayNameUnixKey = "friends_last_display_name_unix_v1";
constexpr const char* kLastPublishedDisplayNameUidKey = "friends_last_display_name_uid_v1";
constexpr int64_t kDisplayNameRepublishIntervalSeconds = 7 * 24 * 3600;

// Name, account and time must all agree. A name sent six days ago counts as published, one sent
// seven days ago doesn't, and a missing or zero time never does.
bool IsPublished(const std::string& name, const std::string& uid) {
    const int at = Preferences::GetInt(kLastPublishedDisplayNameUnixKey);
    return at > 0 && WallClock::UnixSeconds() - at < kDisplayNameRepublishIntervalSeconds &&
           Preferences::GetText(kLastPublishedDisplayNameKey) == name &&
           Preferences::GetText(kLastPublishedDisplayNameUidKey) == uid;
}

void MarkPublished(const std::string& name, const std::string& uid) {
    // The preferences hold an int, so the time is cut to its range instead of wrapping to a
    // negative one.
    const int64_t now = std::clamp<int64_t>(WallClock::UnixSeconds(), 0, std::numeric_limits<int>::max());
    Preferences::SetText(kLastPublishedDisplayNameKey, name);
    Preferences::SetText(kLastPublishedDisplayNameUidKey, uid);
    Preferences::SetInt(kLastPublishedDisplayNameUnixKey, static_cast<int>(now));
    Preferences::Save();
}

}  // namespace

// One name is on its way at a time and the newest follows, or an older one could reach the server last.
Task<> PublicProfile::PublishNameAsync() {
    if (Preferences::AreAway()) co_return;  // the player's own name will be back
    // The uid is tested first, so that a call without an account doesn't set the flag and lock out
    // later ones.
    if (_friends->MyUid().empty() || std::exchange(_isPublishing, true)) co_return;
    const auto presentName = [this] { return std::string(Trim(_profile->Data().DisplayName)); };
    try {
        // The name is read anew after each sending. If "Ann" becomes "Eve" during the wait, the
        // loop goes round once more with "Eve".
        for (std::string name = presentName(); !IsPublished(name, _friends->MyUid()); name = presentName()) {
            co_await _friends->UpdateMyPublicProfileAsync(name, {});
            MarkPublished(name, _friends->MyUid());
            if (name == presentName()) break;
        }
    } catch (...) {
        // The next occasion tries again.
    }
    // Reached after success and failure alike; otherwise one error would block every later call.
    _isPublishing = false;
}

Task<> PublicProfile::UploadAvatarAsync() {
    // The flag is set before the wait, so a second call during the upload returns at once, and so
    // does one after a failure.
    if (std::exchange(_avatarSocialUploadAttemptedThisSession, true)) co_return;
    try {
        if (!_avatar->CurrentAvatarUploadedToServer()) co_await _avatar->TryUploadCurrentAvatarAsync({});
    } catch (...) {
        // Friends see the plain figure until the next start.
    }
}

}  // namespace quenrel

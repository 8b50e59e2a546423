/*
 * Keeps the profile in memory and stores it whole as JSON under one preferences key. The
 * constructor loads it and fills in a missing name or avatar. Each setter changes the data, saves,
 * and then raises Changed, so listeners read the new state.
 */
#include "Game/Achievement/Player/LocalProfileService.h"

#include "Engine/Base/Text.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Player/BirthDate.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

namespace {

constexpr const char* kPrefsKey = "profile_v1";

}  // namespace

LocalProfileService::LocalProfileService(INicknameService* nicknameService, IAvatarProvider* avatarProvider,
                                         IAnalyticService* analyticService)
    : _nicknameService(nicknameService), _avatarProvider(avatarProvider), _analyticService(analyticService) {
    // Has to run after the members are set, as it may ask both the nickname service and the avatar
    // provider.
    LoadOrCreate();
}

void LocalProfileService::LoadOrCreate() {
    const std::string stored = Preferences::GetText(kPrefsKey);
    try {
        // If reading throws, the assignment doesn't happen and _data keeps its defaults, which the
        // lines below then complete.
        if (!stored.empty()) _data = FromJson<ProfileData>(stored);
    } catch (const JsonError& error) {
        LogWarning(std::string("[LocalProfileService] The profile can't be read and starts anew: ") + error.what());
    }
    if (!_data.DisplayName.empty() && !_data.AvatarId.empty()) return;
    if (_data.DisplayName.empty()) _data.DisplayName = _nicknameService->GeneratePlayerNickname();
    // Only the missing part is generated, so a stored name survives a missing avatar.
    if (_data.AvatarId.empty()) _data.AvatarId = _avatarProvider->GetRandomAvatarId();
    if (!stored.empty() || !Preferences::Has(kPrefsKey)) Save();  // an emptied entry waits for the next change
}

void LocalProfileService::Save() const {
    Preferences::SetText(kPrefsKey, ToJson(_data));
    Preferences::Save();
}

void LocalProfileService::SetDisplayName(const std::string& name) {
    _data.DisplayName = IsBlank(name) ? _nicknameService->GeneratePlayerNickname() : std::string(Trim(name));
    Save();
    Changed.Raise();
}

void LocalProfileService::SetAvatar(const std::string& avatarId) {
    _data.AvatarId = IsBlank(avatarId) ? _avatarProvider->GetRandomAvatarId() : avatarId;
    Save();
    Changed.Raise();
}

void LocalProfileService::SetAgeFromBirthDate(int year, int month, int day) {
    _data.BirthYear = year;
    _data.BirthMonth = month;
    _data.BirthDay = day;
    const Date birth{year, month, day};
    // A date outside the calendar, such as 30 February, gives 0, and so does a day still to come,
    // whose age would be negative.
    _data.Age = IsInCalendar(birth) ? std::max(0, AgeToday(birth)) : 0;
    // IsAdult reads the Age set just above, so this order matters. An unknown age counts as not
    // adult and takes the consent away too.
    if (!IsAdult()) {
        _data.MpPublicRoomsConsent = false;
        _data.MpPublicRoomsConsentVersion = 0;
    }
    Save();
    if (_analyticService) _analyticService->ProfileAgeUpdated(_data.Age);
    Changed.Raise();
}

bool LocalProfileService::HasPublicRoomsConsent(int requiredVersion) const {
    // Consent to version 2 covers a required 1 or 2, but not 3.
    return _data.MpPublicRoomsConsent && _data.MpPublicRoomsConsentVersion >= requiredVersion;
}

void LocalProfileService::SetPublicRoomsConsent(bool accepted, int version) {
    _data.MpPublicRoomsConsent = accepted;
    _data.MpPublicRoomsConsentVersion = accepted ? version : 0;
    Save();
    Changed.Raise();
}

}  // namespace quenrel

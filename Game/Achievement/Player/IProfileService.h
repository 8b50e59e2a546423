/*
 * Describes the player's profile and the services around it. The profile service holds the data
 * and raises Changed, while the other two supply generated names and portraits, which
 * LocalProfileService uses to fill a blank name or avatar.
 */
#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Event.h"
#include "Engine/Base/Fields.h"

namespace quenrel {

class Sprite;

struct ProfileData {
    std::string DisplayName;
    std::string AvatarId;
    int Age = 0;  // 0: unknown
    // Kept as entered, even if there is no such day; Age is then 0.
    int BirthYear = 0, BirthMonth = 0, BirthDay = 0;
    bool MpPublicRoomsConsent = false;
    // The version of the terms agreed to; 0 without consent.
    int MpPublicRoomsConsentVersion = 0;
    FIELDS(DisplayName, AvatarId, Age, BirthYear, BirthMonth, BirthDay, MpPublicRoomsConsent,
           MpPublicRoomsConsentVersion)
};

class IProfileService {
public:
    virtual ~IProfileService() = default;
    Event<> Changed;

    virtual const ProfileData& Data() const = 0;
    virtual int Age() const = 0;
    virtual bool IsAdult() const = 0;
    virtual void SetDisplayName(const std::string& name) = 0;  // a blank one: a new generated name
    virtual void RandomizeDisplayName() = 0;
    virtual void SetAvatar(const std::string& avatarId) = 0;
    virtual void RandomizeAvatar() = 0;
    virtual std::shared_ptr<Sprite> GetAvatar(const std::string& avatarId) = 0;
    virtual void SetAgeFromBirthDate(int year, int month, int day) = 0;
    // True also for consent to a later version than the required one.
    virtual bool HasPublicRoomsConsent(int requiredVersion) const = 0;
    virtual void SetPublicRoomsConsent(bool accepted, int version) = 0;
};

class INicknameService {
public:
    virtual ~INicknameService() = default;
    virtual std::string GeneratePlayerNickname() = 0;
    virtual std::string GenerateOpponentNickname() = 0;
};

// The pixel pictures that serve as small portraits.
class IAvatarProvider {
public:
    virtual ~IAvatarProvider() = default;
    virtual std::shared_ptr<Sprite> GetAvatar(const std::string& avatarId) = 0;
    // May do more than choose: AvatarProvider can overwrite the player's avatar file here.
    virtual std::string GetRandomAvatarId() = 0;
};

}  // namespace quenrel

/*
 * Declares the profile service that works from the preferences alone. Getters answer from the copy
 * in memory, and the randomizing calls go through the ordinary setters with an empty value.
 */
#pragma once

#include "Game/Achievement/Player/IProfileService.h"

namespace quenrel {

class IAnalyticService;

// The player on this device. Every change is in the preferences before anyone hears of it.
class LocalProfileService : public IProfileService {
public:
    LocalProfileService(INicknameService* nicknameService, IAvatarProvider* avatarProvider,
                        IAnalyticService* analyticService);

    const ProfileData& Data() const override { return _data; }
    int Age() const override { return _data.Age; }
    // Adult from 18 on; an unknown age is stored as 0 and so isn't.
    bool IsAdult() const override { return Age() > 17; }
    void SetDisplayName(const std::string& name) override;
    // An empty name makes the setter generate one, and saving and the event come along with it.
    void RandomizeDisplayName() override { SetDisplayName({}); }
    void SetAvatar(const std::string& avatarId) override;
    void RandomizeAvatar() override { SetAvatar({}); }
    std::shared_ptr<Sprite> GetAvatar(const std::string& avatarId) override {
        return _avatarProvider->GetAvatar(avatarId);
    }
    void SetAgeFromBirthDate(int year, int month, int day) override;
    bool HasPublicRoomsConsent(int requiredVersion) const override;
    void SetPublicRoomsConsent(bool accepted, int version) override;

private:
    void LoadOrCreate();
    void Save() const;

    // None of the services is owned, so they have to outlive this object. The first two are used
    // without a null check.
    INicknameService* _nicknameService;
    IAvatarProvider* _avatarProvider;
    IAnalyticService* _analyticService;  // may be none
    ProfileData _data;
};

}  // namespace quenrel

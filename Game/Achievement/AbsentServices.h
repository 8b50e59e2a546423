// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Progress/IProfileStatsService.h"

namespace quenrel {

// Setters drop what they are given, so a caller that writes a value and reads it back finds no
// change: the age stays 0 and consent stays false.
class AbsentProfileService : public IProfileService {
public:
    // The reference leads into this object, so it must not be kept longer than the service.
    const ProfileData& Data() const override { return _data; }
    int Age() const override { return 0; }
    bool IsAdult() const override { return false; }
    void SetDisplayName(const std::string&) override {}
    void RandomizeDisplayName() override {}
    void SetAvatar(const std::string&) override {}
    void RandomizeAvatar() override {}
    // Null for every id: whoever draws the avatar has to do without a sprite.
    std::shared_ptr<Sprite> GetAvatar(const std::string&) override { return nullptr; }
    void SetAgeFromBirthDate(int, int, int) override {}
    bool HasPublicRoomsConsent(int) const override { return false; }
    void SetPublicRoomsConsent(bool, int) override {}

private:
    ProfileData _data;
};

class AbsentNicknameService : public INicknameService {
public:
    // Both sides get the same word, so a nickname can't be used to tell the player from the
    // opponent.
    std::string GeneratePlayerNickname() override { return "Player"; }
    std::string GenerateOpponentNickname() override { return "Player"; }
};

class AbsentAvatarProvider : public IAvatarProvider {
public:
    std::shared_ptr<Sprite> GetAvatar(const std::string&) override { return nullptr; }
    // The empty id leads to no picture either, since GetAvatar above answers null whatever it is
    // asked for.
    std::string GetRandomAvatarId() override { return {}; }
};

class AbsentProfileStatsService : public IProfileStatsService {
public:
    ProfileStats GetSnapshot() const override { return {}; }
};

}  // namespace quenrel

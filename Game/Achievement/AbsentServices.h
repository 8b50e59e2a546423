// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Achievement/IAchievementService.h"
#include "Game/Achievement/IDailyDrawStreakService.h"
#include "Game/Achievement/IProfileService.h"
#include "Game/Achievement/IProfileStatsService.h"
#include "Game/Achievement/IProgressService.h"

namespace quenrel {

class AbsentAchievementCatalogProvider : public IAchievementCatalogProvider {
public:
    const std::vector<AchievementData>& All() const override { return _all; }
    std::vector<const AchievementData*> ByTag(AchievementId) const override { return {}; }
    const AchievementData* Get(AchievementId) const override { return nullptr; }
    const AchievementData* GetByKey(const std::string&) const override { return nullptr; }

private:
    std::vector<AchievementData> _all;
};

class AbsentAchievementStorage : public IAchievementStorage {
public:
    std::vector<AchievementStatus> Load() override { return {}; }
    void Save(const std::vector<AchievementStatus>&) override {}
};

class AbsentAchievementService : public IAchievementService {
public:
    void Increment(AchievementId, int) override {}
    void RegisterBool(AchievementId) override {}
    bool IsUnlocked(AchievementId) const override { return false; }
    std::vector<AchievementStatus> GetAllStatuses() const override { return {}; }
    const AchievementData* GetDefinition(AchievementId) const override { return nullptr; }
    std::optional<AchievementStatus> GetStatus(AchievementId) const override { return {}; }
    void Evaluate(AchievementId, int) override {}
    const AchievementData* GetDefinition(const std::string&) const override { return nullptr; }
};

class AbsentAchievementStickerProvider : public IAchievementStickerProvider {
public:
    std::shared_ptr<Sprite> Load(const AchievementData*) override { return nullptr; }
    void ClearCache() override {}
};

class AbsentProgressService : public IProgressService {
public:
    void IncrementCompletedDrawings() override {}
    int GetCompletedDrawingsCount() const override { return 0; }
    void AddExperience(int) override {}
    int GetExperience() const override { return 0; }
    void IncrementPrecision95Win() override {}
    void IncrementArtBattlePlayed() override {}
    void IncrementArtBattleWin() override {}
    void IncrementArtBattle4PWin() override {}
    std::string GetLanguage() const override { return "en"; }
    void SetLanguage(const std::string&) override {}
    int GetArtBattlePlayed() const override { return 0; }
    int GetArtBattleWins() const override { return 0; }
};

class AbsentDailyDrawStreakService : public IDailyDrawStreakService {
public:
    int CurrentDayCount() const override { return 0; }
    bool IsStreakActive() const override { return false; }
    void UpdateStreak() override {}
    void ResetStreak() override {}
    void LoadData() override {}
    void SaveData() override {}
};

class AbsentProfileService : public IProfileService {
public:
    const ProfileData& Data() const override { return _data; }
    int Age() const override { return 0; }
    bool IsAdult() const override { return false; }
    void SetDisplayName(const std::string&) override {}
    void RandomizeDisplayName() override {}
    void SetAvatar(const std::string&) override {}
    void RandomizeAvatar() override {}
    std::shared_ptr<Sprite> GetAvatar(const std::string&) override { return nullptr; }
    void SetAgeFromBirthDate(int, int, int) override {}
    bool HasPublicRoomsConsent(int) const override { return false; }
    void SetPublicRoomsConsent(bool, int) override {}

private:
    ProfileData _data;
};

class AbsentNicknameService : public INicknameService {
public:
    std::string GeneratePlayerNickname() override { return "Player"; }
    std::string GenerateOpponentNickname() override { return "Player"; }
};

class AbsentAvatarProvider : public IAvatarProvider {
public:
    std::shared_ptr<Sprite> GetAvatar(const std::string&) override { return nullptr; }
    std::string GetRandomAvatarId() override { return {}; }
};

class AbsentProfileStatsService : public IProfileStatsService {
public:
    ProfileStats GetSnapshot() const override { return {}; }
};

}  // namespace quenrel

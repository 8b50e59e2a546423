#pragma once

#include "Game/Achievement/Awards/IAchievementService.h"

namespace quenrel {

// Keeps how far the player is with every reward, and says when one is earned. Nothing that was earned is ever lost.
class AchievementService : public IAchievementService {
public:
    AchievementService(IAchievementCatalogProvider* catalog, IAchievementStorage* storage);

    void Increment(AchievementId tag, int amount) override;
    void RegisterBool(AchievementId tag) override;
    bool IsUnlocked(AchievementId tag) const override;
    std::vector<AchievementStatus> GetAllStatuses() const override { return _statuses; }
    const AchievementData* GetDefinition(AchievementId tag) const override { return _catalog->Get(tag); }
    std::optional<AchievementStatus> GetStatus(AchievementId tag) const override;
    void Evaluate(AchievementId tag, int currentValue) override;
    const AchievementData* GetDefinition(const std::string& key) const override { return _catalog->GetByKey(key); }

private:
    void MatchToCatalog();
    AchievementStatus* Find(const std::string& id);

    IAchievementCatalogProvider* _catalog;
    IAchievementStorage* _storage;
    std::vector<AchievementStatus> _statuses;  // one for every definition, in the album's order
};

}  // namespace quenrel

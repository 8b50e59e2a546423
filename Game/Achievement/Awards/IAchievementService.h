#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Base/Event.h"
#include "Game/Achievement/Awards/AchievementData.h"

namespace quenrel {

class Sprite;

class IAchievementCatalogProvider {
public:
    virtual ~IAchievementCatalogProvider() = default;
    virtual const std::vector<AchievementData>& All() const = 0;
    virtual std::vector<const AchievementData*> ByTag(AchievementId tag) const = 0;
    virtual const AchievementData* Get(AchievementId tag) const = 0;  // the one of that tag that doesn't count
    virtual const AchievementData* GetByKey(const std::string& key) const = 0;
};

class IAchievementStorage {
public:
    virtual ~IAchievementStorage() = default;
    virtual std::vector<AchievementStatus> Load() = 0;
    virtual void Save(const std::vector<AchievementStatus>& statuses) = 0;
};

class IAchievementService {
public:
    virtual ~IAchievementService() = default;
    Event<const AchievementData&> OnUnlocked;  // once for each, after it was saved

    // For those that don't count: any amount above 0 unlocks it.
    virtual void Increment(AchievementId tag, int amount) = 0;
    virtual void RegisterBool(AchievementId tag) = 0;
    virtual bool IsUnlocked(AchievementId tag) const = 0;
    virtual std::vector<AchievementStatus> GetAllStatuses() const = 0;
    virtual const AchievementData* GetDefinition(AchievementId tag) const = 0;
    virtual std::optional<AchievementStatus> GetStatus(AchievementId tag) const = 0;
    virtual void Evaluate(AchievementId tag, int currentValue) = 0;  // for those that do
    virtual const AchievementData* GetDefinition(const std::string& key) const = 0;
};

class IAchievementStickerProvider {
public:
    virtual ~IAchievementStickerProvider() = default;
    virtual std::shared_ptr<Sprite> Load(const AchievementData* definition) = 0;  // none when it has no sticker
    virtual void ClearCache() = 0;
};

}  // namespace quenrel

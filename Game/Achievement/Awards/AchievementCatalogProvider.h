/*
 * Reads the reward definitions once, in the constructor, and answers each lookup by walking that
 * list. The list doesn't change afterwards, so the pointers handed out stay good as long as the
 * provider lives.
 */
#pragma once

#include "Game/Achievement/Awards/IAchievementService.h"

namespace quenrel {

class IAssetProvider;

// Resources/Configs/AchievementCatalog.json.
class AchievementCatalogProvider : public IAchievementCatalogProvider {
public:
    explicit AchievementCatalogProvider(IAssetProvider* assets);
    const std::vector<AchievementData>& All() const override { return _all; }
    std::vector<const AchievementData*> ByTag(AchievementId tag) const override;
    // Null when there is no such definition, with a warning in the log; GetByKey answers null
    // silently.
    const AchievementData* Get(AchievementId tag) const override;
    const AchievementData* GetByKey(const std::string& key) const override;

private:
    std::vector<AchievementData> _all;
};

}  // namespace quenrel

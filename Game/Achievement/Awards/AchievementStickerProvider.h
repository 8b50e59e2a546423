/*
 * Keeps loaded stickers until ClearCache or its own end; a sprite already handed out lives on
 * through its shared pointer.
 */
#pragma once

#include <map>

#include "Game/Achievement/Awards/IAchievementService.h"

namespace quenrel {

class IAssetProvider;

class AchievementStickerProvider : public IAchievementStickerProvider {
public:
    explicit AchievementStickerProvider(IAssetProvider* assets) : _assets(assets) {}
    std::shared_ptr<Sprite> Load(const AchievementData* definition) override;
    void ClearCache() override { _cache.clear(); }

private:
    IAssetProvider* _assets;
    std::map<std::string, std::shared_ptr<Sprite>> _cache;
};

}  // namespace quenrel

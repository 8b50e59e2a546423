/*
 * Finds the sprite for a definition's sticker and remembers it by path, so definitions with the
 * same path share one sprite and load it once.
 */
#include "Game/Achievement/Awards/AchievementStickerProvider.h"

#include "Engine/Base/Log.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

std::shared_ptr<Sprite> AchievementStickerProvider::Load(const AchievementData* definition) {
    const std::string path = definition ? definition->StickerPath() : std::string();
    if (path.empty()) return nullptr;
    if (const auto cached = _cache.find(path); cached != _cache.end()) return cached->second;
    std::shared_ptr<Sprite> sprite = _assets->LoadAsset<Sprite>(path);
    // Only a success is remembered: a missing sticker is looked for, and warned about, on each
    // request.
    if (sprite) {
        _cache[path] = sprite;
    } else {
        LogWarning("[AchievementStickerProvider] Sticker not found at path: " + path);
    }
    return sprite;
}

}  // namespace quenrel

/*
 * Loads the catalogue and the sprites through the asset provider and keeps what was found. Only a
 * success ends the search, so a failed load is tried again by the next call.
 */
#include "Game/Avatar/Service/AvatarAssets.h"

#include "Engine/Base/Text.h"
#include "Game/Avatar/Service/AvatarRuntimeCatalog.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"

namespace quenrel {

const AvatarRuntimeCatalog* AvatarRuntimeCatalogProvider::GetCatalog() {
    if (_cached) return _cached.get();
    const auto loaded = _assets->LoadAsset<AvatarRuntimeCatalog>(AvatarPaths::RuntimeCatalog);
    if (!loaded) {
        LogError(std::string("[AvatarCatalog] Runtime catalog not found at path: ") + AvatarPaths::RuntimeCatalog);
        return nullptr;
    }
    // A copy, so that the translated names below don't end up in the provider's asset. They are
    // looked up just this once.
    _cached = std::make_shared<AvatarRuntimeCatalog>(*loaded);
    for (AvatarRuntimeCategory& category : _cached->Categories) {
        if (IsBlank(category.DisplayNameKey)) continue;
        category.DisplayName = _localization->Get(category.DisplayNameKey, category.DisplayName);
    }
    return _cached.get();
}

std::shared_ptr<Sprite> AvatarSpriteLoader::LoadSprite(const std::string& path) {
    if (IsBlank(path)) return nullptr;
    const std::string key(Trim(path));
    // A reference into the map, so the load below fills the entry. After a failure it stays null,
    // which counts as not loaded.
    std::shared_ptr<Sprite>& sprite = _cache[key];
    if (!sprite) sprite = _assets->LoadAsset<Sprite>(key);
    return sprite;
}

}  // namespace quenrel

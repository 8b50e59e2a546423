// The catalogue and its pictures, each loaded once. What is missing is looked for again with the next call.
#pragma once

#include <map>
#include <memory>
#include <string>

namespace quenrel {

class IAssetProvider;
class ILocalizationService;
class Sprite;
struct AvatarRuntimeCatalog;

namespace AvatarPaths {
inline constexpr const char* RuntimeCatalog = "Avatar/AvatarRuntimeCatalog";
}

class IAvatarRuntimeCatalogProvider {
public:
    virtual ~IAvatarRuntimeCatalogProvider() = default;
    virtual const AvatarRuntimeCatalog* GetCatalog() = 0;  // lives as long as the provider
};

// Its categories are named in the player's language.
class AvatarRuntimeCatalogProvider : public IAvatarRuntimeCatalogProvider {
public:
    AvatarRuntimeCatalogProvider(IAssetProvider* assets, ILocalizationService* localization)
        : _assets(assets), _localization(localization) {}
    const AvatarRuntimeCatalog* GetCatalog() override;

private:
    IAssetProvider* _assets;
    ILocalizationService* _localization;
    std::shared_ptr<AvatarRuntimeCatalog> _cached;
};

class IAvatarSpriteLoader {
public:
    virtual ~IAvatarSpriteLoader() = default;
    virtual std::shared_ptr<Sprite> LoadSprite(const std::string& path) = 0;
    virtual void ClearCache() = 0;
};

class AvatarSpriteLoader : public IAvatarSpriteLoader {
public:
    explicit AvatarSpriteLoader(IAssetProvider* assets) : _assets(assets) {}
    std::shared_ptr<Sprite> LoadSprite(const std::string& path) override;
    void ClearCache() override { _cache.clear(); }

private:
    IAssetProvider* _assets;
    std::map<std::string, std::shared_ptr<Sprite>> _cache;
};

}  // namespace quenrel

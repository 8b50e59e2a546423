#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Event.h"
#include "Game/Avatar/Layers/AvatarConfig.h"

namespace quenrel {

struct AvatarRuntimeCatalog;

class IAvatarLocalStorage {
public:
    virtual ~IAvatarLocalStorage() = default;
    virtual std::optional<AvatarConfig> Load() = 0;
    virtual void Save(const AvatarConfig& config) = 0;
    virtual void Delete() = 0;
    virtual bool IsUploadedToServer() const = 0;
    virtual void SetUploadedToServer(bool uploaded) = 0;
};

class IAvatarRuntimeCatalogProvider {
public:
    virtual ~IAvatarRuntimeCatalogProvider() = default;
    virtual std::shared_ptr<const AvatarRuntimeCatalog> GetCatalog() = 0;
};

class IAvatarSpriteLoader {
public:
    virtual ~IAvatarSpriteLoader() = default;
    virtual std::shared_ptr<Sprite> LoadSprite(const std::string& path) = 0;
    virtual void ClearCache() = 0;
};

class IAvatarRemoteSyncService {
public:
    virtual ~IAvatarRemoteSyncService() = default;
    virtual Task<bool> TryUploadAvatarAsync(AvatarConfig config, CancelToken ct) = 0;
};

// One layer of an avatar, ready to be drawn.
struct AvatarLayerSprite {
    std::string Alias;
    std::shared_ptr<quenrel::Sprite> Sprite;
    quenrel::Color Color;
};

class IAvatarService {
public:
    virtual ~IAvatarService() = default;
    Event<> AvatarChanged;

    virtual Task<> InitializeAsync(CancelToken ct) = 0;
    virtual AvatarConfig CurrentConfig() = 0;
    virtual std::vector<AvatarLayerSprite> GetLayerSprites(const AvatarConfig& config) = 0;
    virtual std::vector<AvatarLayerSprite> GetCurrentLayerSprites() = 0;
};

}  // namespace quenrel

// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Avatar/Layers/IAvatarService.h"

namespace quenrel {

// Nothing is kept between calls: Load still gives an empty optional after Save, and
// IsUploadedToServer stays false after SetUploadedToServer(true).
class AbsentAvatarLocalStorage : public IAvatarLocalStorage {
public:
    std::optional<AvatarConfig> Load() override { return {}; }
    void Save(const AvatarConfig&) override {}
    void Delete() override {}
    bool IsUploadedToServer() const override { return false; }
    void SetUploadedToServer(bool) override {}
};

// Callers get a null catalog and must test it before use.
class AbsentAvatarRuntimeCatalogProvider : public IAvatarRuntimeCatalogProvider {
public:
    std::shared_ptr<const AvatarRuntimeCatalog> GetCatalog() override { return nullptr; }
};

// Gives a null sprite whatever the path, so a caller has to manage without one.
class AbsentAvatarSpriteLoader : public IAvatarSpriteLoader {
public:
    std::shared_ptr<Sprite> LoadSprite(const std::string&) override { return nullptr; }
    void ClearCache() override {}
};

// The task is already complete with false, so awaiting it does not wait, and the token is not
// looked at.
class AbsentAvatarRemoteSyncService : public IAvatarRemoteSyncService {
public:
    Task<bool> TryUploadAvatarAsync(AvatarConfig, CancelToken) override { return FromResult(false); }
};

// The config is a default-built one, and both layer lists are empty.
class AbsentAvatarService : public IAvatarService {
public:
    Task<> InitializeAsync(CancelToken) override { return CompletedTask(); }
    AvatarConfig CurrentConfig() override { return {}; }
    std::vector<AvatarLayerSprite> GetLayerSprites(const AvatarConfig&) override { return {}; }
    std::vector<AvatarLayerSprite> GetCurrentLayerSprites() override { return {}; }
};

}  // namespace quenrel

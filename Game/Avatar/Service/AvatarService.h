// AvatarService.cpp keeps, shows and uploads the avatar; AvatarServiceDraft.cpp has what the editor asks and changes.
#pragma once

#include "Engine/Async/AsyncLock.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Avatar/Service/AvatarAssets.h"
#include "Game/Avatar/Service/AvatarDressing.h"
#include "Game/Avatar/Service/AvatarLocalStorage.h"
#include "Game/Avatar/Service/AvatarRemoteSync.h"

namespace quenrel {

// The storage, catalogue, sprite loader and upload service are borrowed through plain pointers and
// must outlive this object. It keeps two configs: the current avatar, which changes only on first
// use and in SaveDraftAsync, and the draft, which the editor's calls change.
class AvatarService : public IAvatarService {
public:
    // Only the last of them may be none: then no upload succeeds.
    AvatarService(IAvatarLocalStorage* storage, IAvatarRuntimeCatalogProvider* catalogProvider,
                  IAvatarSpriteLoader* spriteLoader, IAvatarRemoteSyncService* remoteSyncService);

    // Calling this early is optional: the methods that need the avatar load it themselves on first
    // use.
    Task<> InitializeAsync(CancelToken ct) override;
    AvatarConfig CurrentConfig() override;
    bool CurrentAvatarUploadedToServer() override;
    std::vector<AvatarLayerSprite> GetLayerSprites(const AvatarConfig& config) override;
    std::vector<AvatarLayerSprite> GetCurrentLayerSprites() override;

    // Starts over from the current avatar, even in the middle of an edit.
    void BeginEdit() override;
    void DiscardEdit() override;
    Task<> SaveDraftAsync(CancelToken ct) override;
    Task<bool> TryUploadCurrentAvatarAsync(CancelToken ct) override;

    std::vector<AvatarEditableCategory> GetEditableCategories() override;
    std::vector<AvatarOptionInfo> GetOptions(const std::string& categoryId) override;
    std::string GetDraftSelectedOptionId(const std::string& categoryId) override;
    bool SetDraftOption(const std::string& categoryId, const std::string& optionId) override;
    std::vector<AvatarColorOptionInfo> GetColorOptionsForCategory(const std::string& categoryId) override;
    int GetDraftColorVariantIndexForCategory(const std::string& categoryId) override;
    bool SetDraftColorVariantForCategory(const std::string& categoryId, int variantIndex) override;
    void RandomizeDraft() override;
    std::vector<AvatarLayerSprite> GetDraftLayerSprites() override;

private:
    const AvatarRuntimeCatalog& GetCatalog();  // an empty one when it is missing
    void EnsureInitialized();
    AvatarConfig CreateRandomInitialConfig();
    AvatarDressing EnsureDraft();
    // For calls that change the draft. It begins an edit if none is active, which raises
    // DraftChanged once before the change itself does.
    AvatarDressing EnsureEdit();
    std::vector<AvatarLayerSprite> BuildLayerSprites(AvatarConfig config);
    std::vector<AvatarOptionInfo> GetGroupOptions(const AvatarRuntimeCategory& category);
    std::vector<AvatarOptionInfo> GetLayerOptions(const AvatarRuntimeCategory& category);
    std::shared_ptr<Sprite> ThumbnailOf(const AvatarRuntimeOption& option);

    IAvatarLocalStorage* _storage;
    IAvatarRuntimeCatalogProvider* _catalogProvider;
    IAvatarSpriteLoader* _spriteLoader;
    IAvatarRemoteSyncService* _remoteSyncService;
    AvatarConfig _currentConfig;
    // None until something asks for it. A getter can fill it while no edit is active.
    std::optional<AvatarConfig> _draftConfig;
    bool _initialized = false;
    // Stays true after a save, so further changes go on from the draft that was saved.
    bool _editActive = false;
    AsyncLock _uploading;  // one at a time, or an older avatar could reach the server last
    // Only goes up. An upload that had to wait compares it with the value from before its wait.
    int _failedUploads = 0;
};

}  // namespace quenrel

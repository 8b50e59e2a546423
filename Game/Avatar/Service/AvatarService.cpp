/*
 * Holds the avatar that the player wears and the draft under edit, keeps the first in storage and
 * brings it to the server. What needs the avatar goes through EnsureInitialized, which loads it
 * once or dresses a new player by chance. Saving a draft makes it current, stores it, clears the
 * upload mark and raises the events before the upload starts, so a slow server doesn't hold back
 * the change. Uploads take turns on one lock and share a count of failures.
 */
#include "Game/Avatar/Service/AvatarService.h"

#include <unordered_set>

#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

template <class T>
T* Required(T* service, const char* name) {
    if (!service) throw std::invalid_argument(name);
    return service;
}

// Of two entries for one layer the first holds.
AvatarConfig NormalizeConfig(const AvatarConfig& config) {
    AvatarConfig normal = config.Tidied();
    std::unordered_set<std::string> taken;
    std::erase_if(normal.Layers, [&](const AvatarLayerConfig& layer) { return !taken.insert(layer.Alias).second; });
    return normal;
}

}  // namespace

AvatarService::AvatarService(IAvatarLocalStorage* storage, IAvatarRuntimeCatalogProvider* catalogProvider,
                             IAvatarSpriteLoader* spriteLoader, IAvatarRemoteSyncService* remoteSyncService)
    : _storage(Required(storage, "storage")),
      _catalogProvider(Required(catalogProvider, "catalogProvider")),
      _spriteLoader(Required(spriteLoader, "spriteLoader")),
      _remoteSyncService(remoteSyncService) {}

const AvatarRuntimeCatalog& AvatarService::GetCatalog() {
    // Static, because callers go on using the reference after this returns.
    static const AvatarRuntimeCatalog nothing;
    const AvatarRuntimeCatalog* catalog = _catalogProvider->GetCatalog();
    return catalog ? *catalog : nothing;
}

Task<> AvatarService::InitializeAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    EnsureInitialized();
    return CompletedTask();
}

// An avatar made by chance is stored at once, or the player would look different at the next
// start. If even that one is empty, nothing is written and the next start tries again.
void AvatarService::EnsureInitialized() {
    if (_initialized) return;
    _currentConfig = NormalizeConfig(_storage->Load().value_or(AvatarConfig{}));
    if (_currentConfig.IsEmpty()) {
        _currentConfig = CreateRandomInitialConfig();
        if (!_currentConfig.IsEmpty()) {
            _storage->Save(_currentConfig);
            _storage->SetUploadedToServer(false);
        }
    } else {
        // What this changes is not written to storage until a draft is saved.
        AvatarDressing{GetCatalog(), _currentConfig}.EnsureDefaults();
    }
    _initialized = true;
}

AvatarConfig AvatarService::CreateRandomInitialConfig() {
    AvatarConfig config;
    const AvatarDressing dressing{GetCatalog(), config};
    dressing.ApplyDefaults();
    dressing.Randomize(AvatarDressing::Extras::Some);
    dressing.EnsureDefaults();
    return config;
}

AvatarConfig AvatarService::CurrentConfig() {
    EnsureInitialized();
    return _currentConfig;
}

bool AvatarService::CurrentAvatarUploadedToServer() {
    EnsureInitialized();
    return _storage->IsUploadedToServer();
}

std::vector<AvatarLayerSprite> AvatarService::GetLayerSprites(const AvatarConfig& config) {
    EnsureInitialized();
    AvatarConfig normal = NormalizeConfig(config);
    if (normal.IsEmpty()) return {};
    return BuildLayerSprites(std::move(normal));
}

std::vector<AvatarLayerSprite> AvatarService::GetCurrentLayerSprites() { return BuildLayerSprites(CurrentConfig()); }

std::vector<AvatarLayerSprite> AvatarService::GetDraftLayerSprites() { return BuildLayerSprites(EnsureDraft().config); }

// Works on a copy, so that filling in defaults leaves the current avatar and the draft as they
// are. A layer is left out if it has no option, is hidden in the preview or has a sprite that
// doesn't load.
std::vector<AvatarLayerSprite> AvatarService::BuildLayerSprites(AvatarConfig config) {
    const AvatarRuntimeCatalog& catalog = GetCatalog();
    AvatarDressing{catalog, config}.EnsureDefaults();
    std::vector<AvatarLayerSprite> sprites;
    for (const AvatarRuntimeLayer* layer : catalog.LayersFromTheBack()) {
        const AvatarRuntimeOption* option = layer->FindOption(config.GetOptionId(layer->Alias));
        if (!option || !layer->VisibleInPreview) continue;
        if (std::shared_ptr<Sprite> sprite = _spriteLoader->LoadSprite(option->SpritePath)) {
            const Color color = catalog.ResolveLayerColor(*layer, *option, config.GetColorId(layer->Alias));
            sprites.push_back({layer->Alias, std::move(sprite), color});
        }
    }
    return sprites;
}

// Copies the current avatar if there is no draft yet, without starting an edit, since the getters
// use it too. The dressing refers to _draftConfig itself: changes made through it land there, and
// it mustn't be used after a reset().
AvatarDressing AvatarService::EnsureDraft() {
    if (!_draftConfig) {
        _draftConfig = CurrentConfig();
        AvatarDressing{GetCatalog(), *_draftConfig}.EnsureDefaults();
    }
    return {GetCatalog(), *_draftConfig};
}

AvatarDressing AvatarService::EnsureEdit() {
    if (!_editActive) BeginEdit();
    return EnsureDraft();
}

void AvatarService::BeginEdit() {
    // Without the reset EnsureDraft would keep the old draft.
    _draftConfig.reset();
    EnsureDraft();
    _editActive = true;
    DraftChanged.Raise();
}

void AvatarService::DiscardEdit() {
    EnsureInitialized();
    _draftConfig.reset();
    _editActive = false;
    DraftChanged.Raise();
}

// The local save comes first and stands even if the upload fails or is cancelled. The upload's
// result isn't returned; the stored mark tells it.
Task<> AvatarService::SaveDraftAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    EnsureEdit().EnsureDefaults();
    _currentConfig = *_draftConfig;
    _storage->Save(_currentConfig);
    _storage->SetUploadedToServer(false);
    AvatarChanged.Raise();
    DraftChanged.Raise();
    co_await TryUploadCurrentAvatarAsync(ct);
}

Task<bool> AvatarService::TryUploadCurrentAvatarAsync(CancelToken ct) {
    ct.ThrowIfCancelled();
    if (Preferences::AreAway()) co_return false;  // the player's own avatar will be back
    EnsureInitialized();
    // Read before the wait: two calls both see 0, the first fails and makes it 1, and the second
    // gives up without sending. If the first succeeds, the second sends in its turn.
    const int failedBefore = _failedUploads;
    const AsyncLock::Guard turn = co_await _uploading.Acquire(ct);
    // The one ahead has just failed: a player who saves is not to sit out a silent server twice.
    if (_failedUploads != failedBefore) co_return false;

    // The player can save again while this waits for the server. Then sent differs from
    // _currentConfig, and the mark stays off although this one arrived.
    const AvatarConfig sent = _currentConfig;
    bool arrived = false;
    try {
        if (_remoteSyncService && !sent.IsEmpty())
            arrived = co_await _remoteSyncService->TryUploadAvatarAsync(sent, ct);
    } catch (const Cancelled&) {
        // A cancelled call may or may not have reached the server, so it counts as not uploaded.
        _storage->SetUploadedToServer(false);
        throw;
    } catch (...) {
        arrived = false;
    }
    if (!arrived) ++_failedUploads;
    const bool uploaded = arrived && sent == _currentConfig;
    _storage->SetUploadedToServer(uploaded);
    co_return uploaded;
}

}  // namespace quenrel

/*
 * Loads assets through the reader of their type and makes nodes from the content catalogue, or
 * from a template when the catalogue lacks the address. InstantiateAsync asks HasCatalogEntryAsync
 * first and then takes one of the two ways. Nodes from the catalogue are listed in
 * _catalogInstances, which is how ReleaseInstance tells whether to hand a node back or destroy it.
 * Cancellation is looked at again after waits, as the token may change meanwhile.
 */
#include "Game/Infrastructure/Assets/AssetProvider.h"

#include <algorithm>

#include "Engine/Base/Text.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

std::shared_ptr<void> AssetType<std::string>::Read(const std::string& path) {
    std::optional<std::string> text = Resources::ReadText(path, {".json", ".txt"});
    return text ? std::make_shared<std::string>(std::move(*text)) : nullptr;
}
std::shared_ptr<void> AssetType<Sprite>::Read(const std::string& path) {
    // Tiles show drawings on coloured paper: there they are cut out like stickers.
    const bool isDrawing =
        path.starts_with("Preview/GuidedPreview/") || path.starts_with("Preview/MultiplayerPreview/");
    return Sprite::Load(path, isDrawing ? 60.0f : 0.0f);
}
std::shared_ptr<void> AssetType<Texture>::Read(const std::string& path) { return Texture::Load(path); }
std::shared_ptr<void> AssetType<Template>::Read(const std::string& path) {
    // A shared_ptr<void> can't hold a pointer to const, so the const is cast away for the trip;
    // LoadAsset's cast to TemplateRef's type restores it.
    return std::const_pointer_cast<Template>(Template::Load(path));
}

std::shared_ptr<void> AssetProvider::Load(const std::string& assetPath, Reader reader) {
    return IsBlank(assetPath) ? nullptr : reader.read(assetPath);
}

Task<std::shared_ptr<void>> AssetProvider::LoadAsync(std::string assetPath, Reader reader, CancelToken ct) {
    if (IsBlank(assetPath) || ct.IsCancelled()) co_return nullptr;
    // Puts the work off to a later frame; the loading itself then runs in one go.
    co_await NextFrame{};
    co_return ct.IsCancelled() ? nullptr : Load(assetPath, reader);
}

Task<bool> AssetProvider::HasCatalogEntryAsync(std::string address, CancelToken ct) {
    if (IsBlank(address)) co_return false;
    if (_catalogEntryCache.contains(address)) co_return true;
    const bool exists = co_await _catalog->HasEntryAsync(address);
    // A cancelled question answers false even for an entry that exists, and isn't remembered.
    if (ct.IsCancelled()) co_return false;
    if (exists) _catalogEntryCache.insert(address);
    co_return exists;
}

Task<Ref<Component>> AssetProvider::InstantiateAsync(std::string address, std::string resourcePath, Wanted wanted,
                                                     CancelToken ct) {
    if (ct.IsCancelled()) co_return nullptr;
    const bool exists = co_await HasCatalogEntryAsync(address, ct);
    // Tells a cancelled question from a missing entry, which would otherwise warn and load the
    // fallback.
    if (ct.IsCancelled()) co_return nullptr;
    if (exists) co_return co_await InstantiateFromCatalog(address, wanted, ct);

    LogWarning("[AssetProvider] '" + address + "' is not in the catalogue, falling back to " + resourcePath);
    const TemplateRef fallback = co_await LoadAssetAsync<Template>(resourcePath, ct);
    if (!fallback) {
        LogError("[AssetProvider] Failed to load the template " + resourcePath);
        co_return nullptr;
    }
    Node& instance = fallback->Instantiate();
    Component* component = wanted.find(instance);
    if (!component) {
        LogError("[AssetProvider] The template " + resourcePath + " has no " + TypeName(wanted.type));
        // Nobody else knows of this node, so it would stay in the world.
        instance.Destroy();
    }
    co_return component;
}

Task<Ref<Component>> AssetProvider::InstantiateFromCatalog(std::string address, Wanted wanted, CancelToken ct) {
    LogInfo("[AssetProvider] Instantiating '" + address + "' from the catalogue");
    Ref<Node> instance;
    try {
        instance = co_await _catalog->InstantiateAsync(address);
    } catch (...) {
        LogException("[AssetProvider] Instantiating '" + address + "' failed");
        co_return nullptr;
    }
    if (!instance) {
        LogError("[AssetProvider] '" + address + "' could not be instantiated");
        co_return nullptr;
    }
    // A Ref turns null when its node is destroyed elsewhere; such entries are cleared out here.
    std::erase(_catalogInstances, nullptr);
    // Listed before the checks below, so that ReleaseInstance gives an unwanted node back to the
    // catalogue.
    _catalogInstances.push_back(instance);
    // The catalogue gets no token, so a node may arrive after the cancelling. It is then released
    // without an error in the log.
    Component* component = ct.IsCancelled() ? nullptr : wanted.find(*instance);
    if (!component) {
        if (!ct.IsCancelled()) LogError("[AssetProvider] '" + address + "' has no " + TypeName(wanted.type));
        ReleaseInstance(instance.Get());
    }
    co_return component;
}

void AssetProvider::ReleaseInstance(Node* instance) {
    if (!instance) return;
    const auto fromCatalog = std::ranges::find(_catalogInstances, instance);
    if (fromCatalog == _catalogInstances.end()) {
        instance->Destroy();
        return;
    }
    // Taken off the list first, so the entry is gone by the time the catalogue gets the node.
    _catalogInstances.erase(fromCatalog);
    _catalog->Release(*instance);
}

}  // namespace quenrel

// What ships with the game, by path and type:
//
//   std::shared_ptr<const BrushHudCatalogSO> brushes = assets->LoadAsset<BrushHudCatalogSO>("Configs/BrushHudCatalog");
//   std::shared_ptr<Sprite> picture = assets->LoadAsset<Sprite>("Preview/GuidedPreview/Cats/BoxCat");
//   TemplateRef screen = assets->LoadAsset<Template>("UI/GameHUD");
//   std::shared_ptr<const std::string> text = assets->LoadAsset<std::string>("Localization/de");
//
// Any type with FIELDS is read from the JSON file of that path. What is missing is none, without a word.
#pragma once

#include <memory>
#include <string>
#include <typeindex>

#include "Engine/Async/Cancel.h"
#include "Engine/Scene/Node.h"
#include "Game/Infrastructure/Assets/AssetTypes.h"

namespace quenrel {

class IAssetProvider {
public:
    virtual ~IAssetProvider() = default;

    template <class T>
    AssetPtr<T> LoadAsset(const std::string& assetPath) {
        return std::static_pointer_cast<typename AssetPtr<T>::element_type>(
            Load(assetPath, {typeid(T), &AssetType<T>::Read}));
    }
    // None when the token is cancelled.
    template <class T>
    Task<AssetPtr<T>> LoadAssetAsync(std::string assetPath, CancelToken ct) {
        const std::shared_ptr<void> asset = co_await LoadAsync(assetPath, {typeid(T), &AssetType<T>::Read}, ct);
        co_return std::static_pointer_cast<typename AssetPtr<T>::element_type>(asset);
    }

    // Whether the content catalogue, which knows every drawing, has something at this address.
    virtual Task<bool> HasCatalogEntryAsync(std::string address, CancelToken ct) = 0;
    // Makes the drawing at this address, or else the template at the resource path, and gives its component of type T;
    // none when there is neither, when it has no such component, or when the token is cancelled.
    template <class T>
    Task<Ref<T>> InstantiateCatalogOrResourceAsync(std::string address, std::string resourcePath, CancelToken ct) {
        const Ref<Component> made =
            co_await InstantiateAsync(std::move(address), std::move(resourcePath),
                                      {typeid(T), [](const Node& node) -> Component* { return node.Get<T>(); }}, ct);
        co_return static_cast<T*>(made.Get());
    }
    // Destroys what InstantiateCatalogOrResourceAsync made, or any other node. Harmless to repeat.
    virtual void ReleaseInstance(Node* instance) = 0;

protected:
    struct Reader {
        std::type_index type;
        std::shared_ptr<void> (*read)(const std::string& path);
    };
    struct Wanted {
        std::type_index type;
        Component* (*find)(const Node& node);
    };
    virtual std::shared_ptr<void> Load(const std::string& assetPath, Reader reader) = 0;
    virtual Task<std::shared_ptr<void>> LoadAsync(std::string assetPath, Reader reader, CancelToken ct) = 0;
    virtual Task<Ref<Component>> InstantiateAsync(std::string address, std::string resourcePath, Wanted wanted,
                                                  CancelToken ct) = 0;
};

}  // namespace quenrel

/*
 * Declares the provider that reads assets by path and makes nodes from a catalogue or a template,
 * keeping track of which nodes the catalogue made.
 */
#pragma once

#include <set>
#include <vector>

#include "Game/Infrastructure/Assets/IAssetProvider.h"
#include "Game/Infrastructure/Assets/IContentCatalog.h"

namespace quenrel {

class AssetProvider : public IAssetProvider {
public:
    explicit AssetProvider(IContentCatalog* catalog) : _catalog(catalog) {}

    Task<bool> HasCatalogEntryAsync(std::string address, CancelToken ct) override;
    void ReleaseInstance(Node* instance) override;

protected:
    std::shared_ptr<void> Load(const std::string& assetPath, Reader reader) override;
    Task<std::shared_ptr<void>> LoadAsync(std::string assetPath, Reader reader, CancelToken ct) override;
    Task<Ref<Component>> InstantiateAsync(std::string address, std::string resourcePath, Wanted wanted,
                                          CancelToken ct) override;

private:
    Task<Ref<Component>> InstantiateFromCatalog(std::string address, Wanted wanted, CancelToken ct);

    // Not owned: it has to outlive the provider and its running tasks.
    IContentCatalog* _catalog;
    // Nodes to hand back to the catalogue; ReleaseInstance destroys any node not listed.
    std::vector<Ref<Node>> _catalogInstances;
    std::set<std::string> _catalogEntryCache;  // addresses that were found; others are asked for again
};

}  // namespace quenrel

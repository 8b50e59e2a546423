#pragma once

#include <set>
#include <string>

#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"

namespace quenrel {

// All that ships with the game, but with these groups of drawings still in development.
class UnfinishedGroups : public AssetProvider {
public:
    UnfinishedGroups(IContentCatalog* content, const std::set<std::string>& names)
        : AssetProvider(content), _names(names) {}

private:
    std::shared_ptr<void> Load(const std::string& path, Reader reader) override {
        const std::shared_ptr<void> asset = AssetProvider::Load(path, reader);
        if (asset && reader.type == typeid(PreviewGroupsConfig)) {
            for (PreviewGroupConfig& group : static_cast<PreviewGroupsConfig*>(asset.get())->groups) {
                if (_names.contains(group.groupId)) group.isDeveloped = true;
            }
        }
        return asset;
    }

    const std::set<std::string>& _names;
};

}  // namespace quenrel

#include "Game/Achievement/Awards/AchievementCatalogProvider.h"

#include "Engine/Base/Log.h"
#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

namespace {

const std::string kCatalogPath = "Configs/AchievementCatalog";

}  // namespace

AchievementCatalogProvider::AchievementCatalogProvider(IAssetProvider* assets) {
    if (const auto catalog = assets->LoadAsset<AchievementCatalog>(kCatalogPath)) _all = catalog->items;
    // An empty entry, or one with a number that is no tag, defines nothing.
    std::erase_if(_all, [](const AchievementData& data) { return NameOf(data.tag) == NameOf(AchievementId::None); });
    if (_all.empty()) LogError("[AchievementCatalogProvider] Catalog not found at " + kCatalogPath);
}

// There are a few dozen of them: a walk is as quick as any index.
std::vector<const AchievementData*> AchievementCatalogProvider::ByTag(AchievementId tag) const {
    std::vector<const AchievementData*> found;
    for (const AchievementData& data : All()) {
        if (data.tag == tag) found.push_back(&data);
    }
    return found;
}

const AchievementData* AchievementCatalogProvider::Get(AchievementId tag) const {
    for (const AchievementData& data : All()) {
        if (data.tag == tag && data.type == AchievementType::Boolean) return &data;
    }
    LogWarning("[AchievementCatalogProvider] Boolean achievement for " + NameOf(tag) + " not found");
    return nullptr;
}

const AchievementData* AchievementCatalogProvider::GetByKey(const std::string& key) const {
    for (const AchievementData& data : All()) {
        if (data.Key() == key) return &data;
    }
    return nullptr;
}

}  // namespace quenrel

/*
 * Loads the level catalog once and lends it to the lookups.
 */
#include "Game/DadiZaze/Rules/DadiZazeLevelDataService.h"

#include "Game/Infrastructure/Assets/IAssetProvider.h"

namespace quenrel {

void DadiZazeLevelDataService::Load() {
    // After a failed load the pointer is still null, so another call tries again.
    if (_catalog) return;
    const std::string path = "Configs/DadiZazeLevelsCatalog";
    _catalog = _assets->LoadAsset<DadiZazeLevelsCatalog>(path);
    if (!_catalog) LogError("LevelDataService: catalog not found at '" + path + "'");
}

const DadiZazeLevelsCatalog& DadiZazeLevelDataService::Catalog() const {
    if (_catalog) return *_catalog;
    LogError("LevelDataService: call Load() first!");
    // Static, because callers receive a reference that must outlive this call.
    static const DadiZazeLevelsCatalog kNoLevels;
    return kNoLevels;
}

}  // namespace quenrel

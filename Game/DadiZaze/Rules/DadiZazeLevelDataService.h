/*
 * Answers level lookups from a catalog that Load has to fetch first. Until then each lookup logs
 * an error and finds an empty list or null.
 */
#pragma once

#include <memory>

#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"

namespace quenrel {

class IAssetProvider;

class DadiZazeLevelDataService : public IDadiZazeLevelDataService {
public:
    explicit DadiZazeLevelDataService(IAssetProvider* assets) : _assets(assets) {}

    void Load() override;
    const std::vector<DadiZazeLevelConfig>& GetAllLevels() const override { return Catalog().levels; }
    const DadiZazeLevelConfig* GetLevel(DadiZazeLevelConfig::LevelId id) const override {
        return Catalog().GetByEnum(id);
    }
    const DadiZazeLevelConfig* GetLevel(const std::string& name) const override { return Catalog().GetByName(name); }

private:
    const DadiZazeLevelsCatalog& Catalog() const;

    IAssetProvider* _assets;
    // Never replaced once loaded, so the levels handed out stay valid while this service lives.
    std::shared_ptr<const DadiZazeLevelsCatalog> _catalog;
};

}  // namespace quenrel

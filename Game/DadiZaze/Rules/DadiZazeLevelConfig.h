// The levels of the battle, as Resources/Configs/DadiZazeLevelsCatalog.json lists them.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Fields.h"

namespace quenrel {

struct DadiZazeLevelConfig {
    enum class LevelId { MageFigures, MageSymbols, Archer };

    std::string name;  // to look it up by; players see the display name
    LevelId levelId = LevelId::MageFigures;
    std::string displayName = "Battle of Mages";
    std::string previewPath = "Preview/DadiZaze/icon";
    std::vector<std::string> templatePaths;  // of the figures to trace
    std::string playerPrefabPath = "DadiZaze/Prefabs/prefab";
    std::string enemyPrefabPath = "DadiZaze/Prefabs/prefab";
    FIELDS(name, levelId, displayName, previewPath, templatePaths, playerPrefabPath, enemyPrefabPath)

    // What the level is called on the server and in analytics.
    std::string Id() const { return std::string(EnumName(levelId)); }
};

struct DadiZazeLevelsCatalog {
    std::vector<DadiZazeLevelConfig> levels;  // in the order in which they are shown
    FIELDS(levels)

    // The first that fits, or none.
    const DadiZazeLevelConfig* GetByEnum(DadiZazeLevelConfig::LevelId id) const {
        const auto found = std::ranges::find(levels, id, &DadiZazeLevelConfig::levelId);
        return found == levels.end() ? nullptr : &*found;
    }
    const DadiZazeLevelConfig* GetByName(std::string_view name) const {
        const auto found = std::ranges::find(levels, name, &DadiZazeLevelConfig::name);
        return found == levels.end() ? nullptr : &*found;
    }
};

}  // namespace quenrel

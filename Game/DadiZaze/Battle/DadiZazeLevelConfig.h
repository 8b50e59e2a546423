#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct DadiZazeLevelConfig {
    enum class LevelId { MageFigures, MageSymbols, Archer };

    LevelId levelId = LevelId::MageFigures;
    std::string displayName = "Battle of Mages";
    std::string previewPath = "Preview/DadiZaze/icon";
    std::vector<std::string> templatePaths;  // of the figures to trace
    std::string playerPrefabPath = "DadiZaze/Prefabs/prefab";
    std::string enemyPrefabPath = "DadiZaze/Prefabs/prefab";
    FIELDS(levelId, displayName, previewPath, templatePaths, playerPrefabPath, enemyPrefabPath)
};

struct DadiZazeLevelsCatalog {
    std::vector<DadiZazeLevelConfig> levels;
    FIELDS(levels)
};

}  // namespace quenrel

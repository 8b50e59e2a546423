#pragma once

#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"

namespace quenrel {

class IDadiZazeLevelDataService {
public:
    virtual ~IDadiZazeLevelDataService() = default;
    virtual void Load() = 0;  // until it has succeeded, there are no levels
    virtual const std::vector<DadiZazeLevelConfig>& GetAllLevels() const = 0;
    virtual const DadiZazeLevelConfig* GetLevel(DadiZazeLevelConfig::LevelId id) const = 0;
    virtual const DadiZazeLevelConfig* GetLevel(const std::string& name) const = 0;
};

}  // namespace quenrel

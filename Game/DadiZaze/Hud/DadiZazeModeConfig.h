#pragma once

#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"

namespace quenrel {

// A level as a list names it.
struct DadiZazeModeConfig {
    const DadiZazeLevelConfig* Level = nullptr;

    const std::string& Title() const { return Level->displayName; }
    std::string Id() const { return Level->Id(); }
};

}  // namespace quenrel

#pragma once

#include <memory>
#include <vector>

#include "Engine/Scene/Template.h"
#include "Game/DadiZaze/Rules/DadiZazeBalance.h"
#include "Game/DadiZaze/Rules/DadiZazeLevelConfig.h"
#include "Game/DadiZaze/Rules/SpellBattleTrack.h"

namespace quenrel {

// All that a battle is made from.
struct DadiZazeConfig {
    std::shared_ptr<const SpellBattleTrack> OpponentTrack;
    const DadiZazeLevelConfig* Level = nullptr;
    std::vector<TemplateRef> Templates;  // the figures, each with a SplineStepHost at its root
    DadiZazeBalance Balance;
};

}  // namespace quenrel

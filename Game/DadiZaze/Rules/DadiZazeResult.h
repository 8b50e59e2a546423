// How a battle ended.
#pragma once

#include <memory>

#include "Engine/Base/Ref.h"

namespace quenrel {

class DadiZazeHUD;
struct SpellBattleTrack;

struct DadiZazeStats {
    bool IsWin = false;  // also when both sides fell at once
    int MyHp = 0;
    int EnemyHp = 0;
    int LinesDrawn = 0;  // figures that the player completed

    bool operator==(const DadiZazeStats&) const = default;
};

struct DadiZazeResult {
    DadiZazeStats stats;
    std::shared_ptr<const SpellBattleTrack> track;  // the player's own
    Ref<DadiZazeHUD> hud;                           // stays on the screen: its Quit is the way on
};

}  // namespace quenrel

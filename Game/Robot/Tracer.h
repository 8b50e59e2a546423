#pragma once

#include "Engine/Platform/Robot.h"

namespace quenrel {

// Draws the present step of a drawing as a player would who follows its hint: along lines, to and fro over shapes. Of
// each stroke it does this share of the way; 1 is as good as it gets. It strays from the way by up to `wobble` world
// units.
void Trace(Robot& robot, float exactness, float wobble);

// How somebody traces the figures of a battle.
struct BattleHand {
    float share = 1;     // of the figure
    float wobble = 0;    // world units
    float speed = 1000;  // pixels a second
    float pause = 0;     // seconds before each figure
};
void CastFigure(Robot& robot, const BattleHand& hand = {});  // the one on the sheet
void FightBattle(Robot& robot, const BattleHand& hand);      // one after the other, to the battle's end

}  // namespace quenrel

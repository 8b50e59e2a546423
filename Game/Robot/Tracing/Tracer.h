#pragma once

#include "Engine/Platform/Robot.h"

namespace quenrel {

// How somebody draws. As it stands it is as good as it gets, and in a hurry.
struct Hand {
    float share = 1;     // of every stroke's way
    float wobble = 0;    // how far it strays from the way, in world units
    float speed = 1000;  // pixels a second along a line; colouring is quicker
    float pause = 0;     // seconds before each figure of a battle; in a drawing about that before each step
    float slips = 0;     // how many strokes of a drawing go astray and are taken back
    float taste = 0;     // by how many degrees of hue its colours differ from the hints'
    float drift = 0;     // how far whole lines and shapes lie beside their hints, in world units
};

// Draws the present step of a drawing as a player would who follows its hint: along lines, to and fro over shapes.
void Trace(Robot& robot, const Hand& hand = {});
void DrawAllSteps(Robot& robot, const Hand& hand = {});  // with Next after each, to the drawing's end

void CastFigure(Robot& robot, const Hand& hand = {});  // the one on the sheet
void FightBattle(Robot& robot, const Hand& hand);      // one after the other, to the battle's end

}  // namespace quenrel

#pragma once

#include "Engine/Platform/Robot.h"

namespace quenrel {

// Draws the present step of a drawing as a player would who follows its hint: along lines, to and fro over shapes. Of
// each stroke it does this share of the way; 1 is as good as it gets. It strays from the way by up to `wobble` world
// units.
void Trace(Robot& robot, float exactness, float wobble);

}  // namespace quenrel

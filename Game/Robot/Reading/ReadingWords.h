#pragma once

#include "Engine/Platform/Robot.h"
#include "Game/App/GameApp.h"

namespace quenrel {

// blind, read, try, foreign and verdict: for a tour on which every text is proofread.
void AddReadingWords(Robot& robot, GameApp& game);

}  // namespace quenrel

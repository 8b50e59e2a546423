#pragma once

#include <functional>

#include "Engine/Platform/Robot.h"
#include "Game/App/GameApp.h"

namespace quenrel {

using TeachRobot = std::function<void(Robot&, GameApp&)>;  // more words

// One player's whole process: the game off screen, and a robot that does what the stage says on standard input.
void PlayAsTold(const TeachRobot& teach);

}  // namespace quenrel

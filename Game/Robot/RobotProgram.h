#pragma once

#include "Game/Robot/PlayerProcess.h"

namespace quenrel {

// All of quenrel-robot, which starts itself again for each player. --help says what it takes.
int RunRobot(int argc, char** argv, const TeachRobot& teach = {});

}  // namespace quenrel

// A monkey's side in a player's process: the words in which MonkeyRun speaks to it. Each answers in the robot's memory.
//
//   luck SEED                  seeds the game's own chance
//   mischief SEED CODE ROOM    one random move, knowing this friend code and this link; $did says which
//   attempt LINE               $did is empty when it has held, else why not
//   maybe NAME                 taps it if it is there in a moment
//   home                       to the main menu, or it fails. Then $states are those visited so far, $heap and $nodes
//                              what the game holds
#pragma once

#include "Engine/Platform/Robot.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

void AddMonkeyWords(Robot& robot, Container& services);

size_t HeapInUse();  // by this process, in bytes

}  // namespace quenrel

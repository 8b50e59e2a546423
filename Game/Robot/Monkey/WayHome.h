#pragma once

#include "Engine/Platform/Robot.h"

namespace quenrel {

// Gets to the main menu, with nothing over it, by taps on what says "away from here" and by waiting, whatever the
// network does. Throws RobotError, with a picture of where it is stuck, when that takes longer than a child would try.
void GoHome(Robot& robot);

}  // namespace quenrel

#pragma once

#include "Engine/Platform/Robot.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

// saved and compare: they read the newest drawing of the sketchbook, for scripts in which several draw one picture.
void AddPictureWords(Robot& robot, Container& services);

}  // namespace quenrel

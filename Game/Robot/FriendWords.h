#pragma once

#include "Engine/Platform/Robot.h"
#include "Engine/Scene/Container.h"

namespace quenrel {

// introduce, befriend and invite: they go straight to the services, for scripts that are about what comes after.
void AddFriendWords(Robot& robot, Container& services);

}  // namespace quenrel

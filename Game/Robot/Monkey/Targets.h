#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Target {
    std::string name;
    Vec2 pixel;
    bool isEnabled = true, takesText = false;
};

// All on the screen that a tap on its middle would reach now.
std::vector<Target> FindTargets();

}  // namespace quenrel

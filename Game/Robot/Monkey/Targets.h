#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

class Button;

struct Target {
    std::string name;
    Vec2 pixel;
    bool isEnabled = true, takesText = false;
};

// All on the screen that a tap on its middle would reach now.
std::vector<Target> FindTargets();
Button* ButtonAt(Vec2 pixel);  // on top there, whether or not it would take a tap

}  // namespace quenrel

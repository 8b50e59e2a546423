// Room for what comes over the screen for a moment.
#pragma once

#include <optional>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// All in pixels of the screen.
struct FreeSpace {
    // What one has to read and to reach now: texts, their plates and widgets that keep their place. Lists can be
    // scrolled, and what lies under a veil has to wait.
    enum class Kind { All, Widgets };
    static std::vector<Rect> Taken(Kind kind = Kind::All);
    // The place within `area` that is nearest to the wished one and lies over none of these.
    static std::optional<Rect> Nearest(const Rect& wished, const Rect& area, const std::vector<Rect>& taken);
};

}  // namespace quenrel

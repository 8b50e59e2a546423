// What the robot sees on the screen.
#pragma once

#include <optional>
#include <string>

#include "Engine/Scene/Node.h"

namespace quenrel {

struct RobotSight {
    // The youngest of that name that can be seen: a screen that is about to go may still have one.
    // "Row[Mia]/AcceptButton" is that name in the row of a list that shows "Mia", and "Row[Mia]" the row itself.
    static Node* Find(const std::string& name);
    // The label below `root` that shows this text; failing that, one whose text contains it.
    static Node* FindText(Node& root, const std::string& text);
    // What a field holds, or the first label at or below the node shows.
    static std::optional<std::string> TextOf(const Node& node);
    // That of a slider, a toggle or a picture that fills.
    static std::optional<double> ValueOf(const Node& node);
};

}  // namespace quenrel

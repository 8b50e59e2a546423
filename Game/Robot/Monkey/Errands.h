// What a monkey sets out to do between its spells of mischief, since chance alone would never finish a drawing.
#pragma once

#include <string>
#include <vector>

#include "Game/Robot/Monkey/Dice.h"

namespace quenrel {

// Lines of a robot's script that begin in the main menu, parted by ';'. The first that doesn't hold ends the errand.
// At `meet` two wait for each other. $code and $room are the other's friend code and link.
struct Errand {
    std::string own, others = "";
};

std::vector<Errand> ShuffledErrands(Dice& dice);  // each once

}  // namespace quenrel

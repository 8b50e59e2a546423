// What a monkey types, and the links that it is sent.
#pragma once

#include <string>

#include "Game/Robot/Monkey/Dice.h"

namespace quenrel {

// `heard` is a sound code or link of another player's, or empty. It comes back as it is, spoilt, or not at all.
std::string AnyText(Dice& dice, const std::string& heard);
std::string AnyLink(Dice& dice, const std::string& heard);

}  // namespace quenrel

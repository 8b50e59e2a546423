// The editor knows some categories by their alias, and gives them a title and an icon colour of its own.
#pragma once

#include <algorithm>
#include <initializer_list>
#include <string_view>

namespace quenrel {

inline bool IsOneOf(std::string_view alias, std::initializer_list<std::string_view> aliases) {
    return std::ranges::find(aliases, alias) != aliases.end();
}

inline bool IsHairCategory(std::string_view alias) {
    return IsOneOf(alias, {"HairStyle", "Hair_Back", "Hair_Side", "Hair_Front", "Hair_Tied_Left", "Hair_Tied_Right"});
}

inline bool IsClothesCategory(std::string_view alias) {
    return IsOneOf(alias, {"Clothes", "Dresses", "Shirts", "Outerwear"});
}

}  // namespace quenrel

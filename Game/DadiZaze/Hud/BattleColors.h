/*
 * Holds the colours that the battle's screens share, as red, green, blue and alpha from 0 to 1.
 */
#pragma once

#include "Engine/Base/Color.h"

namespace quenrel::BattleColors {

inline constexpr Color kGreen{17 / 255.0f, 154 / 255.0f, 30 / 255.0f, 1};
inline constexpr Color kBrightGreen{0, 1, 0, 1};
inline constexpr Color kYellow{1, 235 / 255.0f, 4 / 255.0f, 1};
inline constexpr Color kRed{1, 0, 0, 1};

}  // namespace quenrel::BattleColors

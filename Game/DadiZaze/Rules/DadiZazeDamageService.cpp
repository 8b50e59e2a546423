/*
 * Turns accuracy into damage and keeps the given side's streak.
 */
#include "Game/DadiZaze/Rules/DadiZazeDamageService.h"

#include <algorithm>

namespace quenrel {

DamageResult DadiZazeDamageService::Hit(float accuracy, int& streak) const {
    const bool isPerfect = accuracy >= 0.9995f;
    streak = isPerfect ? streak + 1 : 0;
    // With the default balance, a third perfect figure in a row takes 60 + 10 * 2 = 80.
    const int damage = isPerfect           ? _balance.dmgPerfect + _balance.streakBonus * (streak - 1)
                       : accuracy >= 0.9f  ? _balance.dmgHigh
                       : accuracy >= 0.75f ? _balance.dmgMid
                                           : _balance.dmgLow;
    // A hit takes at least 1, whatever the balance says.
    return {std::max(1, damage), isPerfect, streak};
}

}  // namespace quenrel

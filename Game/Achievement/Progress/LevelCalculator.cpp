#include "Game/Achievement/Progress/LevelCalculator.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace quenrel {

namespace {

constexpr float kBaseXp = 100;
constexpr float kLevelFactor = 1.5f;
constexpr int kMostXp = std::numeric_limits<int>::max();

// In single precision, also where adding the half rounds: the high levels depend on it.
float Whole(float x) { return x - std::floor(x) == 0.5f ? std::nearbyint(x) : std::floor(x + 0.5f); }

}  // namespace

int LevelCalculator::GetXpRequiredForLevel(int level) {
    float xp = kBaseXp;
    for (int i = 1; i < level; ++i) {
        xp = Whole(xp * kLevelFactor);
        if (xp >= static_cast<float>(kMostXp)) return kMostXp;
    }
    return static_cast<int>(xp);
}

// The largest total there is ends in level 40.
LevelCalculator::Result LevelCalculator::Calculate(int totalXp) {
    int xp = std::max(totalXp, 0);
    for (int level = 1;; ++level) {
        const int need = GetXpRequiredForLevel(level);
        if (xp < need) return {level, xp, need};
        xp -= need;
    }
}

}  // namespace quenrel

#pragma once

namespace quenrel {

// Levels begin at 1. The first needs 100 experience, and each half as much again as the one before.
struct LevelCalculator {
    struct Result {
        int level, xpIntoLevel, xpForLevel;
        bool operator==(const Result&) const = default;
    };

    static int GetXpRequiredForLevel(int level);  // to get from this one to the next
    static Result Calculate(int totalXp);
};

}  // namespace quenrel

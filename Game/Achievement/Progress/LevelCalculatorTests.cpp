/*
 * Pins down the level costs and the split of a total into levels, at both ends of the range.
 */
#include <gtest/gtest.h>

#include "Game/Achievement/Progress/LevelCalculator.h"

namespace quenrel {
namespace {

TEST(LevelCalculator, EachLevelNeedsHalfAsMuchAgain) {
    // Halves go to the even number: 337.5 becomes 338, but 760.5 becomes 760. Level 43 would
    // exceed an int and stays at its maximum.
    const std::pair<int, int> cases[] = {{-3, 100},     {1, 100},        {4, 338},         {6, 760},        {10, 3848},
                                         {29, 8530192}, {40, 737840768}, {42, 1660141824}, {43, 2147483647}};
    for (const auto& [level, need] : cases) EXPECT_EQ(LevelCalculator::GetXpRequiredForLevel(level), need) << level;
}

TEST(LevelCalculator, FindsTheLevelOfAnyTotal) {
    // A total that just meets the cost opens the next level: 250 is 100 + 150, so level 3 begins
    // at 0.
    const std::pair<int, LevelCalculator::Result> cases[] = {
        {-50, {1, 0, 100}},   {99, {1, 99, 100}}, {100, {2, 0, 150}},
        {249, {2, 149, 150}}, {250, {3, 0, 225}}, {2147483647, {40, 671802351, 737840768}},
    };
    for (const auto& [total, result] : cases) EXPECT_EQ(LevelCalculator::Calculate(total), result) << total;
}

}  // namespace
}  // namespace quenrel

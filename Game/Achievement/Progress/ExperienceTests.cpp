/*
 * Checks the experience formula against a table of worked cases.
 */
#include "Game/Achievement/Progress/Experience.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(Experience, GrowsWithLinesAndAccuracy) {
    // 0.25 of 10 lines is 2.5, which rounds to the even 2 and gives 7; 25 lines count as 10 and
    // give 15.
    const std::tuple<size_t, float, int> cases[] = {{3, 0.85f, 8}, {10, 0.25f, 7}, {25, 1, 15}, {0, 0, 5}};
    for (const auto& [lines, accuracy, experience] : cases) {
        EXPECT_EQ(ExperienceFor(lines, accuracy), experience) << lines << ' ' << accuracy;
    }
}

}  // namespace
}  // namespace quenrel

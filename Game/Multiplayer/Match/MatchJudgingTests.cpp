/*
 * Checks the judging with tables of inputs and expected outcomes, and the seed against fixed
 * numbers. The placing cases start from float accuracies, so they cover the rounding to
 * thousandths as well.
 */
#include "Game/Multiplayer/Match/MatchJudging.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(MatchJudgingTests, TurnsACloseLossIntoACloseWin) {
    // The margin itself still counts as close: a lead of 15 is turned round in a later drawing, a
    // lead of 16 is not. In the last row 2 - 3 - 0 = -1 is raised to 0.
    const struct {
        int player, ghost;
        int32_t seed;
        bool isFirst;
        int counts;
    } cases[] = {
        {800, 700, 0, false, 700},  {800, 800, 0, true, 800},  // not ahead
        {800, 801, 0, false, 799},  {800, 815, 2, false, 797},         {800, 816, 0, false, 816},
        {800, 816, 0, true, 797},   {800, 840, 2, true, 795},          {800, 841, 0, true, 841},  // the first drawing
        {800, 810, -4, false, 798}, {800, 810, INT32_MIN, false, 797},  // a seed's sign doesn't count
        {2, 10, 0, true, 0},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(AdjustReplayAccMilliIfCloseLoss(c.player, c.ghost, c.seed, c.isFirst), c.counts)
            << c.player << " against " << c.ghost << ", seed " << c.seed;
    }
}

TEST(MatchJudgingTests, TheSeedIsTheSameEverywhere) {
    EXPECT_EQ(BuildDeterministicSeed("WaterAndFire", 1, 2), 511217218);
    // This id holds a letter above 0xFFFF, so it takes the surrogate branch.
    EXPECT_EQ(BuildDeterministicSeed("Ё🐉", 0, 3), 819497787);
}

TEST(MatchJudgingTests, PlacesThePlayer) {
    using enum MatchResult;
    const std::pair<std::vector<float>, Standing> cases[] = {
        {{}, {1, {}}},
        {{0.799f}, {1, Victory}},
        {{0.8004f}, {1, Draw}},
        {{0.8006f}, {2, Defeat}},
        {{0.8f, 0.8f}, {1, Victory}},
        {{0.9f, 0.8f, 0.1f}, {2, {}}},
        {{0.9f, 0.5f, 7}, {3, {}}},
        {{0.9f, 0.9f, 0.9f}, {4, Defeat}},
    };
    for (const auto& [accuracies, standing] : cases) {
        std::vector<int> ghosts;
        // The player stands at 800. Thus 0.8004 rounds to 800 and draws, 0.8006 rounds to 801 and
        // wins, and 7 is clamped to 1000.
        for (const float accuracy : accuracies) ghosts.push_back(ToAccMilli(accuracy));
        EXPECT_EQ(StandingAmong(ToAccMilli(0.8f), ghosts), standing) << testing::PrintToString(accuracies);
    }
}

}  // namespace
}  // namespace quenrel

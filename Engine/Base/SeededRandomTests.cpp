/*
 * Checks that SeededRandom keeps its exact sequence, ignores the sign of the seed and spreads its
 * draws evenly. Changing the expected draws means breaking every sequence that is repeated from a
 * seed.
 */
#include "Engine/Base/SeededRandom.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(SeededRandom, GivesTheSameDrawsForEver) {
    SeededRandom random(42);
    EXPECT_NEAR(random.NextDouble(), 0.668106465911542, 1e-14);
    EXPECT_EQ(random.Next(100), 14);
    EXPECT_EQ(random.Next(100), 12);
    EXPECT_NEAR(SeededRandom(0).NextDouble(), 0.726243269967960, 1e-14);
}

TEST(SeededRandom, SpreadsEvenlyWhateverTheSeed) {
    // The large seeds make the state wrap around while it is filled; the last pair meets the
    // special case for the lowest int.
    for (const auto [seed, twin] : {std::pair{1, -1}, {1'900'000'000, -1'900'000'000}, {INT32_MAX, INT32_MIN}}) {
        SeededRandom random(seed), same(twin);
        std::array<int, 4> counts{};
        for (int i = 0; i < 4000; ++i) {
            const int draw = random.Next(4);
            ASSERT_EQ(draw, same.Next(4));
            ++counts.at(static_cast<size_t>(draw));
        }
        for (const int count : counts) EXPECT_NEAR(count, 1000, 120) << seed;
    }
}

}  // namespace
}  // namespace quenrel

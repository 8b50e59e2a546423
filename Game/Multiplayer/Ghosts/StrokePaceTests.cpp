#include "Game/Multiplayer/Ghosts/StrokePace.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

constexpr GhostPersonality kSteady{.MicroPauseChance = 0, .ProgressWaveA = 0, .ProgressWaveB = 0};

std::vector<Vec3> Straight(int count) {
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i) points.emplace_back(static_cast<float>(i) * 0.1f, 0);
    return points;
}

TEST(StrokePace, HasItsLimitsAndTakesItsDrawsByItsLength) {
    const struct {
        std::vector<Vec3> points;
        float secPerPoint, microPauseChance, seconds;
        int draws;
    } cases[] = {{{{1, 1}, {1, 1}}, 0.1f, 1, 0, 0},
                 {Straight(10), 0.002f, 1, 0.05f, 1},
                 {Straight(23), 0.1f, 1, 2.3f, 1},
                 {Straight(24), 0.1f, 0, 2.4f, 3},
                 {Straight(200), 0.1f, 1, 8, 4}};
    for (const auto& c : cases) {
        SeededRandom rng(7), twin(7);
        const StrokePace pace(c.points, c.secPerPoint, {.MicroPauseChance = c.microPauseChance}, rng);
        EXPECT_FLOAT_EQ(pace.Duration(), c.seconds);
        for (int i = 0; i < c.draws; ++i) twin.NextDouble();
        EXPECT_EQ(rng.NextDouble(), twin.NextDouble()) << c.points.size();
    }
}

TEST(StrokePace, SetsOffGentlyAndFallsBehindWhereItHesitates) {
    SeededRandom rng(7);
    GhostPersonality hesitant = kSteady;
    hesitant.MicroPauseChance = 1;
    const StrokePace steady(Straight(1001), 0.002f, kSteady, rng), halting(Straight(1001), 0.002f, hesitant, rng);
    EXPECT_NEAR(steady.PointsAt(0.1f), 29, 1);
    EXPECT_NEAR(steady.PointsAt(0.5f), 501, 1);
    int mostBehind = 0;
    for (float t = 0; t < 1; t += 0.01f) mostBehind = std::max(mostBehind, steady.PointsAt(t) - halting.PointsAt(t));
    EXPECT_GT(mostBehind, 7);
    EXPECT_LT(mostBehind, 29);
    EXPECT_EQ(halting.PointsAt(1), 1001);
}

TEST(StrokePace, SlowsDownInTurns) {
    // As long again in stairs: each of those steps counts 1 + 0.55 * 82 / 97 times.
    std::vector<Vec3> points = Straight(101);
    for (int i = 0; i < 100; ++i) points.push_back(points.back() + (i % 2 ? Vec3{0.1f, 0} : Vec3{0, 0.1f}));
    SeededRandom rng(7);
    EXPECT_NEAR(StrokePace(points, 0.01f, kSteady, rng).PointsAt(0.5f), 117, 1);
}

}  // namespace
}  // namespace quenrel

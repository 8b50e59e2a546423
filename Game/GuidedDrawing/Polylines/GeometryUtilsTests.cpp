/*
 * Checks the polyline functions on small shapes whose results can be worked out by hand, and on
 * lengths and counts too large to fill with points. Exact results go through ExpectNear; rounded
 * bends are held to properties instead, such as their distance from a circle.
 */
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

using Points = std::vector<Vec3>;

void ExpectNear(const Points& points, const Points& expected) {
    // Ends the helper on a wrong size, before the loop could read past the shorter list.
    ASSERT_EQ(points.size(), expected.size());
    for (size_t i = 0; i < points.size(); ++i) EXPECT_LT(Distance(points[i], expected[i]), 1e-5f) << i;
}

TEST(GeometryUtils, SplitsOnlyStretchesThatAreTooLong) {
    ExpectNear(GeometryUtils::AdjustPoints(Points{{0, 0}, {0, 0}, {0.5f, 0}, {0.5f, 1.2f}}, 0.5f),
               {{0, 0}, {0, 0}, {0.5f, 0}, {0.5f, 0.4f}, {0.5f, 0.8f}, {0.5f, 1.2f}});
}

TEST(GeometryUtils, TheCurveGoesThroughEveryPointAndSwingsOutBeforeACorner) {
    const Points corner{{0, 0}, {1, 0}, {1, 1}};
    // Zero pieces count as one, which leaves just the ends of each stretch.
    ExpectNear(GeometryUtils::InterpolateCatmull(corner, 0), {{0, 0}, {1, 0}, {1, 0}, {1, 1}});
    // Halfway along the first stretch, y is (0 + (-1 + 1 * 0.5) * 0.5) * 0.25 = -0.0625, away from
    // the coming turn.
    ExpectNear(GeometryUtils::InterpolateCatmull(corner, 2),
               {{0, 0}, {0.5f, -0.0625f}, {1, 0}, {1, 0}, {1.0625f, 0.5f}, {1, 1}});
}

TEST(GeometryUtils, RoundsBendsOfWhichFewPointsWereKeptAndNoCorner) {
    Points arc;
    for (int i = 0; i <= 6; ++i) arc.emplace_back(std::cos(0.25f * i), std::sin(0.25f * i));
    const Points round = GeometryUtils::RoundBends(arc);
    for (const Vec3 point : arc) EXPECT_THAT(round, testing::Contains(point));
    for (size_t i = 2; i < round.size(); ++i) {
        EXPECT_NEAR(round[i].Length(), 1, 0.004f);
        // The points put in turn 14.3 degrees each, so staying below 5 shows that enough were
        // added between them.
        EXPECT_LT(SignedAngle((round[i - 1] - round[i - 2]).XY(), (round[i] - round[i - 1]).XY()), 5);
    }

    const Points corner{{0, 0}, {2, 0}, {2, 1}, {0, 0}, {0, 0}};
    EXPECT_EQ(GeometryUtils::RoundBends(corner), corner);
    for (const Vec3 point : GeometryUtils::RoundBends(Points{{0, 0}, {2, 0}, {4, 1.5f}})) {
        EXPECT_GT(point.y, -0.006f) << "a curve would swing out";
    }
}

TEST(GeometryUtils, ResamplesAtEvenStepsAlongTheLine) {
    ExpectNear(GeometryUtils::ResampleUniform(Points{{0, 0}, {1, 0}}, 0.4f), {{0, 0}, {0.4f, 0}, {1, 0}});
    // The length of 2 makes round(2.86) = 3 steps. The second target, 1.4, lies past the stretch
    // of no length, 0.4 up the last one.
    ExpectNear(GeometryUtils::ResampleUniform(Points{{0, 0}, {1, 0}, {1, 0}, {1, 1}}, 0.7f),
               {{0, 0}, {0.7f, 0}, {1, 0.4f}, {1, 1}});
    // 0.2 / 1 rounds to 0 steps, so only the ends are left.
    ExpectNear(GeometryUtils::ResampleUniform(Points{{0, 0}, {0.1f, 0}, {0.2f, 0}}, 1), {{0, 0}, {0.2f, 0}});
}

TEST(GeometryUtils, AStrokeThatWouldBecomeHugeKeepsItsPoints) {
    for (const float far : {1e9f, INFINITY, std::nanf("")}) {
        const Points line{{0, 0}, {far, 0}};
        EXPECT_EQ(GeometryUtils::AdjustPoints(line, 0.1f).size(), 2u) << far;
        EXPECT_EQ(GeometryUtils::ResampleUniform(line, 0).size(), 2u) << far;
    }
    // 49,999 stretches of 4 points each would pass the limit of 100,000.
    EXPECT_EQ(GeometryUtils::InterpolateCatmull(Points(50'000), 3).size(), 50'000u);
}

}  // namespace
}  // namespace quenrel

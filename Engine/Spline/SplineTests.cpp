/*
 * Checks splines against shapes whose lengths and places are known: a near circle, a right angle
 * and a square. Damaged input follows, which has to give plain zeros or the one knot that is left.
 */
#include "Engine/Spline/Spline.h"

#include <gtest/gtest.h>

#include <cmath>

namespace quenrel {
namespace {

// A circle of radius 1 about (0, 0), counter-clockwise from (1, 0).
Spline Circle() {
    // Puts the middle of each curve on the circle: at t = 0.5 the first has x = (1 + 3 + 3k) / 8 =
    // 0.7071, the cosine of 45 degrees.
    constexpr float k = 0.5522847f;
    return Spline(
        {{{1, 0}, {0, -k}, {0, k}}, {{0, 1}, {k, 0}, {-k, 0}}, {{-1, 0}, {0, k}, {0, -k}}, {{0, -1}, {-k, 0}, {k, 0}}},
        true);
}

TEST(Spline, SharesOfItsLengthAreEvenlySpaced) {
    const Spline circle = Circle();
    EXPECT_NEAR(circle.Length(), 2 * kPi, 0.005f);
    for (int i = 0; i <= 100; ++i) {
        const float share = static_cast<float>(i) / 100, angle = share * 2 * kPi;
        EXPECT_LT(Distance(circle.At(share), {std::cos(angle), std::sin(angle)}), 0.003f) << share;
        EXPECT_LT(Distance(circle.TangentAt(share), {-std::sin(angle), std::cos(angle)}), 0.005f) << share;
    }
    EXPECT_EQ(circle.At(1), circle.At(0));

    // Corners without handles: curves that speed up and slow down, and have no slope at their ends.
    const Spline angle({{{0, 0}, {}, {}}, {{4, 0}, {}, {}}, {{4, 4}, {}, {}}}, false);
    EXPECT_NEAR(angle.Length(), 8, 1e-4f);
    // The length is 8, so 0.75 is 6 along: 4 to the corner, then 2 up. Shares outside 0 to 1 stop
    // at the ends.
    for (const auto& [share, place] :
         {std::pair{-1.0f, Vec3(0, 0)}, {0.125f, {1, 0}}, {0.5f, {4, 0}}, {0.75f, {4, 2}}, {2.0f, {4, 4}}}) {
        EXPECT_LT(Distance(angle.At(share), place), 0.01f) << share;
    }
    EXPECT_LT(Distance(angle.TangentAt(0), {1, 0}), 1e-5f);
    EXPECT_LT(Distance(angle.TangentAt(1), {0, 1}), 1e-5f);
}

TEST(Spline, FlatteningKeepsToTheToleranceWithFewPoints) {
    const std::vector<Vec3> points = Circle().Flatten(0.01f);
    EXPECT_EQ(points.front(), points.back());
    EXPECT_LT(points.size(), 40u);
    // On a unit circle a chord is farthest off at its middle, so the tolerance shows there, with
    // 0.001 to spare.
    for (size_t i = 1; i < points.size(); ++i) EXPECT_GT(((points[i - 1] + points[i]) * 0.5f).Length(), 1 - 0.011f);
    const Spline square({{{0, 0}, {}, {}}, {{4, 0}, {}, {}}, {{4, 4}, {}, {}}, {{0, 4}, {}, {}}}, true);
    EXPECT_EQ(square.Flatten(0.01f).size(), 5u);
    // Each of the four curves stops at 1000 pieces, and the first point comes on top.
    EXPECT_LE(Circle().Flatten(0).size(), 4001u);
}

TEST(Spline, DamagedAndTinyOnesAreHarmless) {
    // Each is left with one knot at most; the last loses two of its three, one for its position
    // and one for a handle.
    const Spline cases[] = {Spline(), Spline({}, true), Spline({{{1, 2}, {}, {}}}, false),
                            Spline({{{1, 2}, {}, {}}}, true),
                            Spline({{{NAN, 0}, {}, {}}, {{1, 2}, {}, {}}, {{0, 0}, {INFINITY, 0}, {}}}, false)};
    for (const Spline& spline : cases) {
        EXPECT_EQ(spline.Length(), 0);
        EXPECT_EQ(spline.At(0.5f), spline.Knots().empty() ? Vec3() : Vec3(1, 2));
        EXPECT_EQ(spline.TangentAt(0.5f), Vec3());
        EXPECT_LE(spline.Flatten(0.1f).size(), 2u);
    }
    EXPECT_EQ(Circle().At(NAN), Vec3(1, 0));
}

}  // namespace
}  // namespace quenrel

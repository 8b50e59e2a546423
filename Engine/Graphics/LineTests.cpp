/*
 * Checks lines by the pixels they leave on a small stage. Random lines are held against the plain
 * geometry of distance, a half transparent one against itself where it crosses and turns, and
 * lines with too few or equal points against what little they should show.
 */
#include <gtest/gtest.h>

#include <random>

#include "Engine/Testing/StageTests.h"

namespace quenrel {
namespace {

// Clamping t to 0..1 makes the ends count beyond a segment, so the expected shape has round caps
// and joins. A segment without length is measured from its start. Fewer than two points give 1e9,
// far from everything.
float DistanceTo(const std::vector<Vec3>& line, Vec2 p) {
    float nearest = 1e9f;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vec2 a = line[i].XY(), way = line[i + 1].XY() - a;
        const float t = way.LengthSquared() > 0 ? Clamp01(Dot(p - a, way) / way.LengthSquared()) : 0;
        nearest = std::min(nearest, Distance(p, a + way * t));
    }
    return nearest;
}

// Every pixel is covered as much as its distance to the line says: no pinholes, no steps, no gaps at caps and joins.
TEST(LineRenderer, CoversWhatItShouldSmoothly) {
    Stage stage(300, 300);
    // The seed is fixed, so a failing round comes again in the next run.
    std::mt19937 chance(5);
    std::uniform_real_distribution<float> place(-4, 4), width(0.1f, 1);
    const float pixel = stage.camera.WorldUnitsPerPixel();
    double error = 0;
    int edge = 0;
    for (int round = 0; round < 60; ++round) {
        std::vector<Vec3> points(2 + round % 3);
        for (Vec3& point : points) point = {place(chance), place(chance), 10};
        const float half = width(chance) / 2;
        LineRenderer& line = Stage::AddLine(points, 2 * half, kBlack);
        const Bitmap shown = stage.Shown();
        // The line has to go before the next round, or its ink would be counted there too.
        line.GetNode().Destroy();
        for (int y = 0; y < shown.height; ++y) {
            for (int x = 0; x < shown.width; ++x) {
                const Vec2 at =
                    stage.camera.ScreenToWorld({static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f}).XY();
                // In pixels, positive within the line and 0 on its rim.
                const float inside = (half - DistanceTo(points, at)) / pixel;
                // Black on white: the red that is missing is the coverage.
                const float covered = 1 - shown.At(x, y).r / 255.0f;
                if (inside > 1) ASSERT_GT(covered, 0.99f) << "a hole at " << x << ", " << y << " in round " << round;
                if (inside < -1) ASSERT_LT(covered, 0.01f) << "a spot at " << x << ", " << y << " in round " << round;
                // Only pixels at the rim enter the average, as the many plain ones would hide an
                // error there. A pixel 0.25 inside should be covered by 0.75.
                if (std::abs(inside) > 0.7f) continue;
                error += std::abs(covered - Clamp01(inside + 0.5f));
                ++edge;
            }
        }
    }
    EXPECT_LT(error / edge, 0.04);
}

TEST(LineRenderer, SeeThroughInkStaysEvenWhereItCrossesItself) {
    Stage stage(200, 200);
    LineRenderer& line = Stage::AddLine({{-3, -1}, {3, 1}, {3, -1}, {-3, 1}}, 0.8f, {0, 0, 0, 0.5f});
    line.SetMaterial(Material::Make(Shader::Ink));
    // The first point lies on the first stretch alone, the origin where the first and third cross,
    // and the last in a join.
    const Rgba8 once = stage.ShownAt({-2, -0.667f}), crossing = stage.ShownAt({}), corner = stage.ShownAt({3, 0.9f});
    // Half of black over white leaves 127.5, hence the tolerance of 1.
    EXPECT_NEAR(once.r, 128, 1);
    EXPECT_EQ(crossing, once);
    EXPECT_EQ(corner, once);
}

TEST(LineRenderer, FewOrEqualPointsAreNoTrouble) {
    Stage stage(100, 100);
    LineRenderer& line = Stage::AddLine({}, 1, kBlack);
    const Rgba8 white{255, 255, 255, 255}, black{0, 0, 0, 255};
    EXPECT_EQ(stage.ShownAt({}), white);
    line.SetPositionCount(1);
    EXPECT_EQ(stage.ShownAt({}), white);
    line.SetPositionCount(3);  // three times the same: a dot
    EXPECT_EQ(stage.ShownAt({}), black);
    EXPECT_EQ(stage.ShownAt({0.35f, 0}), black);
    // With a width of 1 the dot's radius is 0.5. This point is 0.57 from the middle: outside a
    // circle, though a square would cover it.
    EXPECT_EQ(stage.ShownAt({0.4f, 0.4f}), white) << "and a round one";
}

}  // namespace
}  // namespace quenrel

/*
 * Compares the triangles with an independent count of how often the outline goes around a point.
 * ExpectRight does this on a grid of points, first for small shapes that each have one difficulty,
 * then for random scribbles. The remaining tests cover outlines without area or with broken
 * points, and calls from several threads at once.
 */
#include "Engine/Spline/Tessellator.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>
#include <thread>

namespace quenrel {
namespace {

// How often the outline goes around a point.
int Winding(const std::vector<Vec3>& outline, double x, double y) {
    // An edge counts with its lower end but not its upper one, so a corner at height y isn't
    // counted twice, and level edges don't count. In the square from 0 to 4, (1, 1) has only the
    // right edge, going up, with side = 12: once around.
    int winding = 0;
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vec3 a = outline[i], b = outline[(i + 1) % outline.size()];
        const double side = (double(b.x) - a.x) * (y - a.y) - (x - a.x) * (double(b.y) - a.y);
        if (a.y <= y && b.y > y && side > 0) ++winding;
        if (a.y > y && b.y <= y && side < 0) --winding;
    }
    return winding;
}

double AreaOf(Vec3 a, Vec3 b, Vec3 c) {
    return ((double(b.x) - a.x) * (double(c.y) - a.y) - (double(c.x) - a.x) * (double(b.y) - a.y)) / 2;
}

// Sizes are added without their sign, so triangles that overlap make the sum too large instead of
// cancelling out.
double Area(const Triangles& triangles) {
    double area = 0;
    for (size_t i = 0; i + 2 < triangles.indices.size(); i += 3) {
        area += std::abs(AreaOf(triangles.vertices[triangles.indices[i]], triangles.vertices[triangles.indices[i + 1]],
                                triangles.vertices[triangles.indices[i + 2]]));
    }
    return area;
}

// Every triangle lies inside by the non-zero rule, and a grid of points finds each place covered exactly once.
void ExpectRight(const std::vector<Vec3>& outline, const char* name) {
    const Triangles result = Tessellate(outline);
    ASSERT_EQ(result.indices.size() % 3, 0u);
    // Stops here on a bad index, before the loops below would read past the vertices.
    for (const uint32_t index : result.indices) ASSERT_LT(index, result.vertices.size());
    Bounds bounds;
    for (const Vec3 v : outline) bounds.Add(v);
    const Vec3 size = bounds.Size();
    constexpr int kSteps = 61;
    int wrong = 0;
    for (int row = 0; row < kSteps; ++row) {
        for (int column = 0; column < kSteps; ++column) {
            // The two offsets differ, so that in a square the points with row = column miss the
            // diagonal, where an edge may well run.
            const double x = bounds.min.x + size.x * (column + 0.4913) / kSteps;
            const double y = bounds.min.y + size.y * (row + 0.5077) / kSteps;
            // Both counts use this rounded point; otherwise they could disagree close to an edge.
            const Vec3 p{static_cast<float>(x), static_cast<float>(y)};
            int covered = 0;
            for (size_t i = 0; i < result.indices.size(); i += 3) {
                const Vec3 a = result.vertices[result.indices[i]], b = result.vertices[result.indices[i + 1]],
                           c = result.vertices[result.indices[i + 2]];
                const double ab = AreaOf(a, b, p), bc = AreaOf(b, c, p), ca = AreaOf(c, a, p);
                covered += (ab > 0 && bc > 0 && ca > 0) || (ab < 0 && bc < 0 && ca < 0);
            }
            // Inside must be exactly 1 and outside 0, so a place covered twice is as wrong as a
            // gap.
            wrong += covered != (Winding(outline, p.x, p.y) != 0);
        }
    }
    EXPECT_LE(wrong, 2) << name;  // a point may lie on an edge
}

TEST(Tessellator, FillsByTheNonZeroRuleEachPlaceOnce) {
    const std::vector<Vec3> square = {{0, 0}, {4, 0}, {4, 4}, {0, 4}};
    EXPECT_DOUBLE_EQ(Area(Tessellate(square)), 16);
    EXPECT_EQ(Tessellate(square).indices.size(), 6u);
    EXPECT_EQ(Tessellate(square).vertices, square);  // those of the outline come first, as they were
    ExpectRight({{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}}, "dent");
    // Crosses itself at (2, 2), which is no corner. The left half is gone around once one way, the
    // right half once the other way, and both are filled.
    ExpectRight({{0, 0}, {4, 4}, {4, 0}, {0, 4}}, "bow tie");
    // The winding at (0, 0) is -2: filled by this rule, but a hole if even counts were left out.
    ExpectRight({{0, 3}, {2, -3}, {-3, 1}, {3, 1}, {-2, -3}}, "star");
    // Twice around, the inner way touching the outer one; then a slit there and back, repeated points, points on edges.
    ExpectRight({{0, 0}, {4, 0}, {4, 4}, {0, 4}, {0, 0}, {2, 0}, {2, 2}, {0, 2}}, "twice");
    ExpectRight(
        {{0, 0}, {2, 0}, {2, 2}, {2, 0}, {4, 0}, {4, 0}, {4, 4}, {2, 4}, {2, 4}, {0, 4}, {0, 2}, {0, 3}, {0, 1}},
        "slit");
    // The inner square runs the other way, so 1 - 1 = 0 leaves it empty. The way from (0, 0) to
    // (1, 1) is taken there and back and encloses nothing.
    ExpectRight({{0, 0}, {4, 0}, {4, 4}, {0, 4}, {0, 0}, {1, 1}, {1, 3}, {3, 3}, {3, 1}, {1, 1}}, "hole");
}

TEST(Tessellator, CopesWithAnyScribble) {
    // The fixed seed repeats the same scribbles from run to run, and the name passed on tells
    // which round failed.
    std::mt19937 random(7);
    auto number = [&](float range) { return std::uniform_real_distribution<float>(-range, range)(random); };
    for (int round = 0; round < 60; ++round) {
        std::vector<Vec3> scribble;
        Vec3 pen;
        const int count = 3 + static_cast<int>(random() % 60);
        for (int i = 0; i < count; ++i) {
            if (round % 3 == 0) {
                pen = {number(5), number(5)};
            } else if (round % 3 == 1) {
                pen += Vec3{number(1), number(1)};
            } else {  // on a grid, so that much meets and overlaps exactly
                pen = {std::round(number(3)), std::round(number(3))};
            }
            scribble.push_back(pen);
        }
        ExpectRight(scribble, ("scribble " + std::to_string(round)).c_str());
    }
}

TEST(Tessellator, GivesNothingWhereThereIsNothing) {
    // Some have no size and some a point that isn't finite, which ToGrid turns down. The two
    // slanted lines do have a size: they end up empty because Tessellate drops the vertices when
    // there are no triangles.
    const std::vector<Vec3> cases[] = {{},
                                       {{1, 1}},
                                       {{0, 0}, {1, 1}},
                                       {{0, 0}, {1, 1}, {2, 2}, {1, 1}},
                                       {{1, 1}, {1, 1}, {1, 1}, {1, 1}},
                                       {{0, 0}, {4, 0}, {NAN, 4}},
                                       {{0, 0}, {4, 0}, {4, INFINITY}, {0, 4}}};
    for (const auto& outline : cases) {
        const Triangles result = Tessellate(outline);
        EXPECT_TRUE(result.vertices.empty() && result.indices.empty()) << outline.size();
    }
}

TEST(Tessellator, WorksOnManyThreadsAtOnce) {
    std::vector<Vec3> star;
    for (int i = 0; i < 400; ++i) {
        // Goes twice around while the radius swings five times between 1 and 3, so the star closes
        // and crosses itself.
        const double a = 4 * 3.14159265358979 * i / 400, radius = 2 + std::cos(2.5 * a);
        star.emplace_back(static_cast<float>(radius * std::cos(a)), static_cast<float>(radius * std::sin(a)));
    }
    const double area = Area(Tessellate(star));
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i) {
        threads.emplace_back([&] {
            // Each thread fills the same outline repeatedly, so working memory that was shared, or
            // left over from the round before, would show in the area.
            for (int round = 0; round < 20; ++round) EXPECT_DOUBLE_EQ(Area(Tessellate(star)), area);
        });
    }
    // The threads hold star and area by reference, so they have to end before these do.
    for (std::thread& thread : threads) thread.join();
}

}  // namespace
}  // namespace quenrel

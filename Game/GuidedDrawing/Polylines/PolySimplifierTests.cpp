#include "Game/GuidedDrawing/Polylines/PolySimplifier.h"

#include <gmock/gmock.h>

namespace quenrel {
namespace {

using Points = std::vector<Vec3>;

// The way strokes are simplified for saving.
Points Simplified(Points points, float tolerance = 0.05f) {
    PolySimplifier::SimplifyWithCorners(points, tolerance, 0.1f, 0, 100, 179, 2);
    return points;
}

TEST(PolySimplifier, KeepsStraightRunsAndThinsZigZags) {
    const Points straight{{0, 0}, {1, 0}, {2, 0}, {3, 0}};
    EXPECT_EQ(Simplified(straight), straight);

    // Every vertex turns by far more than 80 degrees; only those beyond the tolerance stay.
    const Points flat{{0, 0}, {0.01f, 0.02f}, {0.02f, -0.02f}, {0.03f, 0.02f}, {0.04f, 0}};
    EXPECT_EQ(Simplified(flat), (Points{{0, 0}, {0.04f, 0}}));
    const Points high{{0, 0}, {0.1f, 1}, {0.2f, 0}, {0.3f, 1}, {0.4f, 0}};
    EXPECT_EQ(Simplified(high), high);
}

TEST(PolySimplifier, DropsRepeatedPointsFirst) {
    EXPECT_EQ(Simplified({{0, 0}, {0, 0}, {1, 0}, {1, 0}}), (Points{{0, 0}, {1, 0}}));
    EXPECT_EQ(Simplified({{1, 2}, {1, 2}}), (Points{{1, 2}, {1, 2}}));  // two points are left alone
}

TEST(PolySimplifier, KeepsOnlyCornersOfALoopThatEndsWhereItBegan) {
    // The right angles (90 degrees) turn by more than 80; the points in the middle of the sides are straight.
    const Points loop{{0, 0}, {1, 0}, {2, 0}, {2, 1}, {2, 2}, {0, 2}, {0, 0}};
    EXPECT_EQ(Simplified(loop), (Points{{0, 0}, {1, 0}, {2, 1}, {0, 0}}));
}

TEST(PolySimplifier, PadsCornersWithinTheStroke) {
    Points points{{0, 0}, {1, 0}, {2, 0}, {2, 0.001f}, {1, 0.001f}};
    PolySimplifier::SimplifyWithCorners(points, 10, 0.1f, 5, 100, 179, 2);
    EXPECT_EQ(points.size(), 5u);  // without the padding the turn at the right end would go
}

}  // namespace
}  // namespace quenrel

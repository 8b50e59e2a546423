/*
 * Checks four small stroke helpers, each with values that can be followed by hand: the smoothing
 * of control points, the coarse look along a spline, the bookkeeping of polylines with widths, and
 * the bounds of an eraser's path.
 */
#include <gmock/gmock.h>

#include "Game/GuidedDrawing/Polylines/ComparableDrawingData.h"
#include "Game/GuidedDrawing/Polylines/EraserStrokeData.h"
#include "Game/GuidedDrawing/Polylines/SplineExtensions.h"
#include "Game/GuidedDrawing/Polylines/SplineSmotherUtil.h"

namespace quenrel {
namespace {

TEST(SplineSmotherUtil, GoesThroughEveryControlPoint) {
    const std::vector<Vec2> corners{{0, 0}, {1, 1}, {2, 0}};
    const std::vector<Vec2> smooth = SplineSmotherUtil::GetCatmullRomPositions(corners, 4);
    ASSERT_EQ(smooth.size(), 10u);  // two spans of five, whose joint comes twice
    EXPECT_EQ(smooth.front(), corners[0]);
    EXPECT_EQ(smooth[4], corners[1]);
    EXPECT_EQ(smooth[5], corners[1]);
    EXPECT_EQ(smooth.back(), corners[2]);
    EXPECT_TRUE(SplineSmotherUtil::GetCatmullRomPositions({}, 4).empty());
}

TEST(SplineExtensions, LooksAtTenPlacesButNotAtTheEnd) {
    const Spline line({{{0, 0}, {}, {1, 0}}, {{10, 0}, {-1, 0}, {}}}, false);
    EXPECT_TRUE(SplineExtensions::ContainsPoint(line, {9, 0.4f}, 0.5f));
    // The last place asked for is At(0.9), so the end of the line is expected to miss.
    EXPECT_FALSE(SplineExtensions::ContainsPoint(line, {10, 0}, 0.5f));
}

TEST(ComparableDrawingData, CountsOnlyLines) {
    ComparableDrawingData drawing;
    drawing.AddPolyline({{1, 1}}, 5);
    EXPECT_TRUE(drawing.IsEmpty());
    // The lone point was refused together with its width of 5, so this is the value for no widths.
    EXPECT_FLOAT_EQ(drawing.AverageWidth(), 0.01f);
    drawing.AddPolyline({{1, 1}, {2, 2}}, 0);
    drawing.AddPolyline({{3, 3}, {4, 4}, {5, 5}}, 0.2f);
    EXPECT_EQ(drawing.BuildFlatPointList().size(), 5u);
    // The width of 0 was raised to 0.001, and (0.001 + 0.2) / 2 = 0.1005: each polyline counts
    // once, however many points it has.
    EXPECT_FLOAT_EQ(drawing.AverageWidth(), 0.1005f);
}

TEST(EraserStrokeData, ReachesAsFarAsItsRim) {
    EraserStrokeData eraser;
    EXPECT_FALSE(eraser.IsValid());
    // Without points no rim is added either.
    EXPECT_EQ(eraser.Bounds().Size(), Vec3());
    eraser.Points = {{1, 1}, {3, 2}};
    eraser.Radius = 0.5f;
    EXPECT_TRUE(eraser.IsValid());
    EXPECT_EQ(eraser.Bounds().Center(), Vec3(2, 1.5f));
    EXPECT_EQ(eraser.Bounds().Size(), Vec3(3, 2, 0.01f));
}

}  // namespace
}  // namespace quenrel

// The points and cells that saved strokes are replayed with.
#include <gmock/gmock.h>

#include "Game/DrawingLibrary/Replay/ReplayCells.h"
#include "Game/DrawingLibrary/Replay/ReplayTuning.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Testing/SavedDrawings.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

std::vector<Cell> CellsThrough(std::vector<Vec3> points, float cellSize) {
    // Saved without cells, so that they have to be found from the points.
    LineDataForSave stroke = SavedPixels({}, cellSize);
    stroke.Points = std::move(points);
    return ReplayCells::Of(stroke);
}

TEST(ReplayCells, OldPixelStrokesArePaintedFromPointToPointEachCellOnce) {
    // The way back from (4, 3) passes only cells that are there already and adds none.
    EXPECT_THAT(CellsThrough({{2, 3}, {4, 3}, {2, 3}}, 0.05f), ElementsAre(Cell{2, 3}, Cell{3, 3}, Cell{4, 3}));
    // Divided by 0.05, the ends are (2.4, 1.4) and (4.2, 1.4), which round to (2, 1) and (4, 1).
    EXPECT_THAT(CellsThrough({{0.12f, 0.07f}, {0.21f, 0.07f}}, 0.05f), ElementsAre(Cell{2, 1}, Cell{3, 1}, Cell{4, 1}));
    EXPECT_THAT(CellsThrough({{0, 0}, {-2, 1}}, 1), ElementsAre(Cell{0, 0}, Cell{-1, 0}, Cell{-2, 1}));
}

TEST(ReplayCells, NoStrokeHasEndlesslyMany) {
    // 900 units in cells of 0.001 would be 900,000 cells. The halves keep the points from being
    // taken for cell numbers.
    EXPECT_EQ(CellsThrough({{0.5f, 0.5f}, {900.5f, 0.5f}}, 0.001f).size(), ReplayCells::kMostCells);
    EXPECT_THAT(CellsThrough({{0.5f, 0.5f}, {1.5f, 0.5f}}, 0), testing::IsEmpty());
}

TEST(ReplayTuning, WeakDevicesAndCostlyBrushesGetFewerPoints) {
    // The distances are written as products to show how they come about: a base for the device
    // level, then 0.85 for the fill or 1.35 for the stamps. The last case has one more factor.
    const struct {
        PerformanceLevel level;
        LineDrawnType type;
        size_t savedPoints;
        int subdivs;
        float minDist;
    } cases[] = {{PerformanceLevel::High, LineDrawnType::Contour, 23, 3, 0.005f},
                 {PerformanceLevel::High, LineDrawnType::Fill, 24, 1, 0.005f * 0.85f},
                 {PerformanceLevel::Ultra, LineDrawnType::StampSpray, 2, 2, 0.005f * 1.35f},
                 {PerformanceLevel::Medium, LineDrawnType::StampCrayon, 2, 1, 0.006f * 1.35f},
                 {PerformanceLevel::Low, LineDrawnType::StampSoft, 30, 1, 0.0075f * 1.35f * 2.25f}};
    for (const auto& c : cases) {
        // Forced anew for every case, and by each test here that depends on it, so the order of
        // the tests does not matter.
        DevicePerformanceManager::ForceLevelForTesting(c.level);
        const LineDataForSave stroke{.Points = std::vector<Vec3>(c.savedPoints), .LineType = c.type};
        EXPECT_EQ(ReplayTuning::GetReplaySmoothSubdivs(stroke), c.subdivs) << ToString(c.type);
        EXPECT_FLOAT_EQ(ReplayTuning::GetReplayPostMinDist(stroke), c.minDist) << ToString(c.type);
    }
}

TEST(ReplayTuning, ASmoothedLineKeepsItsEndsAndHasNoPointTwiceUnlessItIsADot) {
    DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
    const std::vector<Vec3> points = ReplayTuning::GetSmoothedPoints(SavedLine({0, 0}, {0.25f, 0}));
    EXPECT_EQ(points.size(), 10u);
    EXPECT_EQ(points.front(), Vec3(0, 0));
    EXPECT_EQ(points.back(), Vec3(0.25f, 0));
    // A single point comes back twice, which still gives a line a beginning and an end.
    EXPECT_THAT(ReplayTuning::GetSmoothedPoints({.Points = {{1, 2}}}), ElementsAre(Vec3(1, 2), Vec3(1, 2)));
    EXPECT_THAT(ReplayTuning::GetSmoothedPoints({}), testing::IsEmpty());
}

TEST(ReplayTuning, StampsWaitForEnoughNewPointsOrTheEnd) {
    DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::Low);
    const LineDataForSave spray{.LineType = LineDrawnType::StampSpray};
    RebuildThrottle throttle(ReplayTuning::GetRebuildCost(spray));
    std::vector<int> builtAt;
    for (int drawn = 1; drawn <= 30; ++drawn) {
        if (throttle.ShouldRebuildReplayLineNow(drawn, 30)) builtAt.push_back(drawn);
    }
    // The first point is built at once, then every 13 new ones: 1 + 13 = 14 and 14 + 13 = 27.
    // Point 30 is the last and is built although only three are new.
    EXPECT_THAT(builtAt, ElementsAre(1, 14, 27, 30));
}

}  // namespace
}  // namespace quenrel

/*
 * Puts strokes into one step with index 3 and checks what the snapshot service saves of them:
 * which strokes are kept and in what order, how their points are rounded and thinned, and which
 * width or cells they carry. Draw adds a stroke that a test may still adjust, and Snapshot runs
 * the service to its end and hands over the lines.
 */
#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Session/Step.h"
#include "Game/Testing/NewPlayer.h"

namespace quenrel {
namespace {

class DrawingSnapshotServiceTest : public NewPlayer {
protected:
    LineData& Draw(const std::vector<Vec3>& points, float visibleWidth = 0.14f) {
        const auto stroke = DrawnLine::FromMeshStroke(&Node::Create("Stroke").Add<MeshStroke>());
        stroke->SetSnapshotFromPoints(points, visibleWidth, kBlack, {});
        // Strokes end a second apart and last 400 ms, so the first one starts at 600 and their
        // order in time is never in doubt.
        stroke->EndMs = ++_strokes * 1000;
        stroke->DurationMs = 400;
        step.Lines.push_back({stroke, std::make_shared<LineRuntimeSettings>(), 0});
        return step.Lines.back();
    }
    std::vector<LineDataForSave> Snapshot() { return Await(service.BuildSnapshotAsync({&step}, {})).Lines; }

    Step step{nullptr, 3};
    DrawingSnapshotService service;

private:
    int _strokes = 0;
};

TEST_F(DrawingSnapshotServiceTest, KeepsWhatWasDrawnAndWhatWasTakenBack) {
    Draw({{0, 0}, {0.12345f, -0.0005f}});
    // A copy, because pop_back below destroys the entry in step.Lines.
    LineData undone = Draw({{1, 1}, {2, 2}});
    undone.DeletedBy = DeletionReason::Undo;
    step.DeletedLines = {undone};
    step.Lines.pop_back();
    Draw({{5, 5}, {5, 5}});  // a tap
    Draw({{0, 0}, {1, 0}, {1, 1}, {0, 0}});
    const auto lines = Snapshot();
    // Four strokes were drawn. The tap, whose two points coincide, leaves nothing to save.
    ASSERT_EQ(lines.size(), 3u);
    // Coordinates come back in thousandths: 0.12345 as 0.123, and -0.0005 as -0.001 rather than 0.
    EXPECT_EQ(lines[0].Points, (std::vector<Vec3>{{0, 0}, {0.123f, -0.001f}}));
    EXPECT_EQ(lines[0].StepIndex, 3);
    EXPECT_EQ(lines[0].StartMs, 600);
    EXPECT_EQ(lines[0].LineColor.a, 1);
    EXPECT_TRUE(lines[1].IsDeleted) << "in the order of drawing";
    // Its ends coincide like those of the tap, so comparing the ends alone would lose it.
    EXPECT_EQ(lines[2].Points.size(), 4u) << "a closed line is one";
}

TEST_F(DrawingSnapshotServiceTest, ThinsByTheWidthOfTheStroke) {
    std::vector<Vec3> points;
    for (int i = 0; i <= 1000; ++i) points.push_back({static_cast<float>(i) * 0.001f, 0});
    Draw(points, 0.1f);
    Draw(points, 0).LineSettings->lineWidth = 0.1f;
    const auto lines = Snapshot();
    // Of 1001 points along one unit, 21 are the start and one for every 0.05, half the stroke's
    // width.
    EXPECT_LE(lines[0].Points.size(), 21u);
    EXPECT_EQ(lines[0].Points.back(), points.back());
    // This stroke has no visible width, so the brush's 0.1 is used, times 1.4.
    EXPECT_FLOAT_EQ(lines[1].LineWidth, 0.14f) << "ink is wider than the brush";
}

TEST_F(DrawingSnapshotServiceTest, PixelStrokesKeepTheirCells) {
    Node& grid = Node::Create("Grid");
    grid.Add<Grid>().cellSize = {0.6f, 0.6f, 1};
    TileMap& map = Node::Create("Map", &grid).Add<TileMap>();
    const auto settings = std::make_shared<LineRuntimeSettings>();
    settings->lineType = LineDrawnType::Pixel;
    step.Lines.push_back({DrawnLine::FromTileGrid(&map, {{1, 2}, {-3, 4}}, 0.6f, kBlack, 0.6f, "", 0), settings, 0});
    const auto lines = Snapshot();
    ASSERT_EQ(lines.size(), 1u);
    EXPECT_EQ(lines[0].Kind, SavedLineKind::Tile);
    EXPECT_EQ(lines[0].Cells, (std::vector<SavedCell>{{1, 2, 0}, {-3, 4, 0}}));
    EXPECT_EQ(lines[0].CellSize, 0.6f);
    EXPECT_EQ(lines[0].SortingLayerName, "Default");
}

}  // namespace
}  // namespace quenrel

// Replays in the real game.
#include "Engine/Async/Workers.h"
#include "Engine/Graphics/Camera.h"
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/Services/Outreach/IShareService.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/SavedDrawings.h"

namespace quenrel {
namespace {

constexpr Color kRed{1, 0, 0}, kGreen{0, 1, 0}, kBlue{0, 0, 1};

// Takes the place of the real sharing service and keeps the paths, so that tests can count the
// pictures and open them.
struct SharedPictures : IShareService {
    void ShareGeneratedImage(const std::string& filePath) override { files.push_back(filePath); }
    void ShareRoomInvite(const std::string&, const std::string&, const std::string&, const std::string&) override {}
    void ShareText(const std::string&, const std::string&, const std::string&, const std::string&) override {}
    std::vector<std::string> files;
};

FinalDrawingAnimationPlan Swinging() {
    return {.Parts = {{.StepIndices = {0}, .Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 6}}}}}};
}

// Two lines of 0.2 s each.
DrawingData TwoLines() {
    // At a millisecond a point and 0.1 s of pause after each stroke, the first line grows until
    // 0.2 s, the second from 0.3 to 0.5 s, and the picture comes alive at about 0.6 s.
    return {.Lines = {SavedLine({-3, 1}, {3.6f, 1}, kRed), SavedLine({-3, -1}, {3.6f, -1}, kRed)},
            .FinalAnimationPlan = Swinging()};
}

class ReplayTest : public RunningGame {
protected:
    // Until the replay's first frame.
    void Watch(DrawingData drawing, std::unique_ptr<IWindow> window = nullptr) {
        game = std::make_unique<GameApp>(std::move(window),
                                         [](Container& services) { services.Single<IShareService, SharedPictures>(); });
        game->loop.paintEvery = 100;
        game->loop.StepFor(2);
        Get<StateMachine>().Enter<DrawingReplayState>(FullDrawingData{std::move(drawing), {}});
        // A failure here leaves only this helper, and the test that called it goes on.
        ASSERT_TRUE(game->loop.StepUntil([] { return World::Current().Find<DrawingReplay>(); }));
    }
    static void Click(const std::string& button) { Widget<Button>(button).Clicked.Raise(); }
    template <class T>
    static std::vector<T*> All() {
        return World::Current().FindAll<T>();
    }
    static bool IsAlive(const std::string& root = "ReplayLocalRoot") {
        // The rig below a participant's root is taken as the sign that the final animation has
        // begun. The root itself has to exist.
        return World::Current().FindNode(root)->FindChild("FinalDrawingRigRoot");
    }
    std::vector<std::string>& Shared() { return static_cast<SharedPictures&>(Get<IShareService>()).files; }
};

TEST_F(ReplayTest, StrokesGrowOneAfterTheOtherWithoutTheUndoneOnesAndThenComeAlive) {
    DrawingData drawing = TwoLines();
    drawing.Lines[0].AnimationType = LineAnimationType::Flicker;
    // Put in front, so that it would be the one seen growing if it were not filtered out.
    drawing.Lines.insert(drawing.Lines.begin(), SavedLine({0, 0}, {0, 5}))->IsDeleted = true;
    Watch(drawing);
    game->loop.StepFor(0.08);
    ASSERT_EQ(All<LineMeshRenderer>().size(), 1u);
    // After 0.08 of 0.2 s roughly two fifths of the 6.6 units are drawn. The wide margin allows
    // for the line's width and the frames already run.
    EXPECT_NEAR(All<LineMeshRenderer>()[0]->WorldBounds().max.x, 0.5f, 1);
    EXPECT_THAT(All<MeshFlickerAnimator>(), testing::IsEmpty());

    // At about 0.43 s the second line is still growing, and only the first is finished and has its
    // effect.
    game->loop.StepFor(0.35);
    EXPECT_EQ(All<LineMeshRenderer>().size(), 2u);
    EXPECT_EQ(All<MeshFlickerAnimator>().size(), 1u);
    EXPECT_FALSE(IsAlive());
    game->loop.StepFor(0.35);
    EXPECT_EQ(All<LineMeshRenderer>().size(), 2u);
    EXPECT_TRUE(IsAlive());
}

TEST_F(ReplayTest, AStrokeThatGrewIsTheSameAsOneThatWasThereAtOnce) {
    DrawingData drawing;
    for (const int type : {0, 1, 2, 3, 5, 7, 8, 9, 10, 11, 12}) {
        LineDataForSave& line = drawing.Lines.emplace_back(SavedLine({}, {}));
        // Sharp turns and a way back over the line itself, where building a mesh bit by bit could
        // most easily differ from building it in one go.
        line.Points = {{-3, 0}, {0, 2}, {0.2f, -2}, {3, 0}, {-1, 0.1f}};
        line.LineType = static_cast<LineDrawnType>(type);
    }
    const auto corners = [] {
        std::vector<Vec3> all;
        for (const MeshStroke* stroke : All<MeshStroke>()) {
            for (const Vertex& vertex : stroke->Mesh()->Vertices()) all.push_back(vertex.position);
        }
        return all;
    };
    Watch(drawing);
    game->loop.StepFor(10);
    const std::vector<Vec3> grown = corners();
    Click("SkipButton");
    // Makes sure that the comparison below is not between two empty lists.
    EXPECT_GT(grown.size(), 1000u);
    // Equal to the last bit, without tolerance. Compared as a bool, so a failure does not print
    // thousands of corners.
    EXPECT_TRUE(grown == corners());
}

TEST_F(ReplayTest, StrokesWithAnEffectKeepMoving) {
    using enum LineAnimationType;
    const auto corners = [] {
        std::vector<Vertex> all;
        for (const MeshStroke* stroke : All<MeshStroke>()) {
            // Whole vertices, so that a change in any of their fields counts as movement, not only
            // one of position.
            std::ranges::copy(stroke->Mesh()->Vertices(), std::back_inserter(all));
        }
        return all;
    };
    Watch({});
    for (const LineAnimationType effect : {None, PulseWidth, WobbleForm, LightningForkLine, WaveAnimator}) {
        DrawingData drawing{.Lines = {SavedLine({-3, 0}, {3, 0})}};
        drawing.Lines[0].AnimationType = effect;
        // The state is entered again from itself, in the same running game, so each round also has
        // to clear away the one before.
        Get<StateMachine>().Enter<DrawingReplayState>(FullDrawingData{drawing, {}});
        game->loop.StepFor(0.1);
        for (const char* button : {"ReplayButton", "SkipButton"}) {
            Click(button);
            // Long enough for a line of 6 units to finish at about 0.18 s. From then on only an
            // effect can change the mesh, and the line without one has to keep still for two
            // seconds.
            game->loop.StepFor(0.5);
            const std::vector<Vertex> before = corners();
            EXPECT_EQ(game->loop.StepUntil([&] { return corners() != before; }, 2), effect != None)
                << static_cast<int>(effect) << button;
        }
    }
}

TEST_F(ReplayTest, SkipShowsAllAndReplayBeginsOnAnEmptyPage) {
    Watch(TwoLines());
    // The second round skips a replay that is complete and alive already, which must not add the
    // lines a second time.
    for (int round = 0; round < 2; ++round) {
        Click("SkipButton");
        EXPECT_EQ(All<LineMeshRenderer>().size(), 2u);
        game->loop.StepFor(1);
        EXPECT_EQ(All<LineMeshRenderer>().size(), 2u);
        EXPECT_TRUE(IsAlive());
    }
    Click("ReplayButton");
    // No frame has run since the click, so the first line has to begin within it, and just at its
    // left end near -3.
    ASSERT_EQ(All<LineMeshRenderer>().size(), 1u);
    EXPECT_LT(All<LineMeshRenderer>()[0]->WorldBounds().max.x, -2);
    EXPECT_FALSE(IsAlive());
}

TEST_F(ReplayTest, WheelAndPinchMoveTheViewMeanwhile) {
    Watch(TwoLines());
    // A reference, so later reads see the camera's current value.
    const float& size = Camera::Main()->orthographicSize;
    const float atFirst = size;
    Devices& devices = Devices::Current();
    devices.mouse = {.present = true, .position = Screen::Size() / 2, .scroll = 120};
    game->loop.Step();
    const float afterWheel = size;
    EXPECT_LT(afterWheel, atFirst);

    devices.mouse = {};
    // The fingers stand on both sides of the centre, so their distance shrinks from 400 to 240.
    // Pinching together shows more of the page, and the size grows.
    for (float apart = 200; apart > 100; apart -= 20) {
        const TouchPhase phase = apart == 200 ? TouchPhase::Began : TouchPhase::Moved;
        devices.touches = {{1, phase, Screen::Size() / 2 - Vec2{apart, 0}},
                           {2, phase, Screen::Size() / 2 + Vec2{apart, 0}}};
        game->loop.Step();
    }
    devices.touches.clear();
    EXPECT_GT(size, afterWheel);
}

TEST_F(ReplayTest, AMatchIsReplayedAllAtOnceAndSharedAsOnePicture) {
    DrawingData match = TwoLines();
    // The green line is short and done after some 0.13 s with its pause, while the player's two
    // lines need 0.6 s. The second opponent has pixels only.
    match.Opponents = {{.Lines = {SavedLine({6, 0}, {7, 0}, kGreen)}, .FinalAnimationPlan = Swinging()},
                       {.Lines = {SavedPixels({{-8, 0, 0}, {-8, 1, 0}}, 1, kBlue)}}};
    Watch(match, OpenOffscreen(320, 180));
    // One line each for the player and the first opponent, since both begin at the same time.
    EXPECT_EQ(All<LineMeshRenderer>().size(), 2u);
    EXPECT_EQ(World::Current().FindNode("ReplayOpponentRoot_1")->GetBelow<TileMap>()->CellCount(), 1);
    game->loop.StepFor(0.25);
    EXPECT_TRUE(IsAlive("ReplayOpponentRoot_0"));
    EXPECT_FALSE(IsAlive());

    // The second tap comes while the first picture is still in the making or just done, and must
    // not give another file.
    for (int taps = 0; taps < 2; ++taps) {
        Click("ShareButton");
        game->loop.StepFor(0.2);
    }
    // The final animation is gone after sharing, so the picture shows the strokes as they were
    // drawn.
    EXPECT_FALSE(IsAlive("ReplayOpponentRoot_0"));
    ASSERT_EQ(Shared().size(), 1u);
    const Bitmap picture = DecodePng(Files::Read(Shared()[0])).value();
    // One colour per participant: finding all three proves that everybody is in the same picture.
    for (const Color color : {kRed, kGreen, kBlue}) {
        EXPECT_GT(std::ranges::count(picture.pixels, Rgba8::From(color)), 500);
    }
    game->loop.StepFor(0.5);
    Click("ShareButton");
    EXPECT_TRUE(game->loop.StepUntil([&] { return Shared().size() == 2; }));
}

TEST_F(ReplayTest, BackLeavesNothingBehindAtAnyMoment) {
    Watch({});
    // Begun after the game is up, to judge the messages of the rounds below.
    const LogCapture log;
    for (const char* button : {"ReplayButton", "SkipButton", "ShareButton"}) {
        for (const int frames : {0, 1}) {  // for a share: before its picture is taken, and while that is written
            Get<StateMachine>().Enter<DrawingReplayState>(FullDrawingData{TwoLines(), {}});
            game->loop.StepFor(0.1);
            Click(button);
            for (int i = 0; i < frames; ++i) game->loop.Step();
            Click("BackButton");
            Click("SkipButton");  // another finger, on a screen that is still there
            // Checked before another frame runs: the roots have to go within the click on back,
            // and the late skip must not bring them back.
            EXPECT_THAT(All<DrawnStepsContainer>(), testing::IsEmpty()) << button;
            game->loop.StepFor(1);
            EXPECT_TRUE(IsIn<SketchbookState>());
            EXPECT_THAT(All<Renderer>(), testing::IsEmpty()) << button;
        }
    }
    EXPECT_THAT(Shared(), testing::IsEmpty());
    for (const LogCapture::Line& line : log.Lines()) EXPECT_LT(line.level, LogLevel::Warning) << line.text;
}

TEST_F(ReplayTest, StrokesThatMakeNoSenseAreLeftOutAndTheRestIsShown) {
    const float nan = std::nanf("");
    // Left out are the line of a billion units and the pixels with a cell size of 0 or NaN. The
    // short line and the last pixel stroke remain.
    DrawingData drawing{.Lines = {SavedLine({0, 0}, {1e9f, 0}), SavedPixels({{1, 1, 0}}, 0),
                                  SavedPixels({{1, 1, 0}}, nan), SavedLine({0, 0}, {1, 0}),
                                  SavedPixels({{2, 2, 0}}, 0.5f)}};
    // Only this point is dropped, not the line around it.
    drawing.Lines[3].Points.insert(drawing.Lines[3].Points.begin() + 1, {nan, 0});
    drawing.Lines[3].StepIndex = -3;
    Watch(drawing);
    for (const char* button : {"ReplayButton", "SkipButton", "ShareButton"}) {
        Click(button);
        game->loop.StepFor(1);
        ASSERT_EQ(All<LineMeshRenderer>().size(), 1u) << button;
        EXPECT_EQ(All<LineMeshRenderer>()[0]->GetNode().Parent()->Name(), "Step_00");
        ASSERT_EQ(All<TileMap>().size(), 1u);
        // Cell 2 with a size of 0.5 reaches from 1 to 1.5.
        EXPECT_EQ(All<TileMap>()[0]->WorldBounds().max.x, 1.5f);
    }
}

TEST_F(ReplayTest, PlayersWithCellsOfDifferentSizesEachFillTheirOwn) {
    const std::vector<SavedCell> cells = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}};
    Watch({.Lines = {SavedPixels(cells, 0.25f)}, .Opponents = {{.Lines = {SavedPixels(cells, 1)}}}});
    game->loop.StepFor(0.2);
    for (const TileMap* map : All<TileMap>()) {
        // Both participants paint in the same frames and share the hierarchy's one tile, so its
        // size has to change back and forth between 0.25 and 1 without touching cells already
        // painted.
        EXPECT_EQ(map->GetTile({2, 0})->sprite->LocalBounds().Size().x, map->CellSize().x);
    }
}

}  // namespace
}  // namespace quenrel

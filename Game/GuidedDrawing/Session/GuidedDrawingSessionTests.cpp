/*
 * Plays drawings through a real session and checks scores, steps, brushes and times. The drawer,
 * the haptics and the line types are fakes; the fake drawer raises its event within Draw, so
 * results can be read right after it. Templates are SVG text on a page of 2000 by 1000, where 100
 * units make one world unit and the middle of the page is the world's origin. The fixture builds
 * camera, container and session, and subscribes before the session begins, so that no early score
 * is missed.
 */
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"

#include <gmock/gmock.h>

#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/DrawingLibrary/Replay/ReplayTuning.h"
#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Templates/DrawingTemplate.h"
#include "Game/Services/Device/IHapticsService.h"
#include "Game/Testing/FakeLineTypes.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

// Hands over whatever the test draws.
class FakeDrawer : public ILineDrawer, public IStrokeActivityProvider {
public:
    std::shared_ptr<LineRuntimeSettings> settings;
    int sortingOrder = 0;
    bool isActive = true, isDrawing = false;

    // The setters and Draw use the settings without checking for null, so the session must have
    // given some before a test draws.
    void ApplySettings(std::shared_ptr<LineRuntimeSettings> s, int) override { settings = std::move(s); }
    void SetLineWidth(float value) override { settings->lineWidth = value; }
    void SetLineColor(Color color) override { settings->lineColor = color; }
    void SetSortingOrder(int order) override { sortingOrder = order; }
    void Activate() override { isActive = true; }
    void Deactivate() override { isActive = false; }
    void Shutdown() override {}
    bool IsStrokeActive() const override { return isDrawing; }

    // Each leg gets pieces + 1 points, and a corner between two legs comes twice: three corners
    // with 50 pieces make 102 points. The numbers matter, as errors are shares of points. When
    // Draw returns, the session has already filed the stroke or let it go.
    std::shared_ptr<DrawnLine> Draw(const std::vector<Vec3>& corners, int durationMs = 0, int pieces = 50) {
        std::vector<Vec3> points;
        for (size_t i = 1; i < corners.size(); ++i) {
            for (int p = 0; p <= pieces; ++p) {
                points.push_back(Lerp(corners[i - 1], corners[i], static_cast<float>(p) / static_cast<float>(pieces)));
            }
        }
        LineMeshRenderer& ink = Node::Create("Stroke").Add<LineMeshRenderer>();
        ink.SetPositions(points);
        auto line = DrawnLine::FromMeshStroke(ink.Stroke());
        line->SetSnapshotFromPoints(points, settings->lineWidth * kInkWidthMul, settings->lineColor, {});
        line->DurationMs = durationMs;
        LineDrawn.Raise(line);
        return line;
    }
};

class FakeHaptics : public IHapticsService {
public:
    int vibrations = 0;
    bool Enabled() const override { return true; }
    void SetEnabled(bool) override {}
    void Play(HapticType) override {}
    void Vibrate() override { ++vibrations; }
};

std::string LineStep(const std::string& id, const std::string& paths) { return "<g id='" + id + "'>" + paths + "</g>"; }
// From x 0 to 10, on the world's y.
std::string Path(int y) {
    // The page counts downwards and the world upwards: y 1 lies at 500 - 100 * 1 = 400 on the
    // page.
    const std::string at = std::to_string(500 - 100 * y);
    return "<path d='M1000 " + at + " L2000 " + at + "' stroke='#232B7A'/>";
}
// 4 by 4 world units, its lower left corner at the origin.
const std::string kSquare =
    "<g id='square' data-hint='mesh'><path d='M1000 500 L1400 500 L1400 100 L1000 100 Z' fill='#FFC933'/></g>";

FinalStrokeData RoomStroke(int actor, int step, std::vector<float> xs, float y) {
    FinalStrokeData data;
    data.actorNumber = actor;
    data.stepIndex = step;
    data.lineWidth = 0.14f;
    data.lineType = static_cast<int>(LineDrawnType::StampWatercolor);
    // Needs the size of xs, so it must come before xs is moved away.
    data.ys.assign(xs.size(), y);
    data.xs = std::move(xs);
    return data;
}

class GuidedDrawing : public testing::Test {
protected:
    GuidedDrawing() { Resources::Open("Resources"); }
    FrameLoop loop;
    FakeDrawer drawer;
    FakeLineTypes lineTypes;
    FakeHaptics haptics;
    DrawnStepsContainer* container = nullptr;
    GuidedDrawingSession* session = nullptr;
    float coverage = -1, error = -1;
    std::vector<float> drawingProgress;

    // Lets one frame pass after the session has begun, which gives hints and routines their first
    // turn. Tests of what happens before that call BeginWithinThisFrame.
    void Begin(const std::string& steps, bool moderation = false) {
        BeginWithinThisFrame(steps, moderation);
        loop.Step();
    }
    void BeginWithinThisFrame(const std::string& steps, bool moderation = false) {
        Node& camera = Node::Create("Camera");
        // CameraFocusManager asks for the main camera in Construct and for the controller on the
        // same node, so both must be there before the session is constructed.
        camera.Add<Camera>().isMain = true;
        camera.Add<CameraController>();
        container = &Node::Create("DrawnStepsRoot").Add<DrawnStepsContainer>();
        session = &DrawingTemplate("Test", "<svg viewBox='0 0 2000 1000'>" + steps + "</svg>").Instantiate();
        session->Construct(&drawer, &haptics, &lineTypes, container, moderation);
        session->StepCoverageErrorUpdated.Subscribe(this, [this](float c, float e) {
            coverage = c;
            error = e;
        });
        session->DrawingProgressUpdated.Subscribe(this, [this](float p) { drawingProgress.push_back(p); });
        session->BeginSession();
    }
    Step& CurrentStep() { return *session->StepManager()->CurrentStep(); }
    // Covers the lower half of the square with ink.
    void ColourHalf() {
        // Six rows, at y 0.2, 0.51 and so on up to 1.75, in a square that is 4 high.
        for (float y = 0.2f; y < 1.8f; y += 0.31f) drawer.Draw({{0.1f, y}, {3.9f, y}});
    }
};

TEST_F(GuidedDrawing, ShowsTheHintAtOnceAndWithinTwoThirdsOfASecond) {
    Begin(LineStep("line", Path(0)));
    const auto* hint = session->GetNode().GetBelow<LineRenderer>();
    ASSERT_TRUE(hint);
    loop.StepFor(0.1);
    EXPECT_GT(hint->PositionCount(), 0);
    // Half a second in, the hint is still growing; after 0.7 seconds it has its full 242 positions
    // and ends where the path ends, at x 10.
    loop.StepFor(0.4);
    EXPECT_LT(hint->PositionCount(), 242);
    loop.StepFor(0.2);
    EXPECT_EQ(hint->PositionCount(), 242);
    EXPECT_EQ(hint->Positions().back(), Vec3(10, 0));
}

TEST_F(GuidedDrawing, ScoresEachLineTheSameAndErrorsApart) {
    Begin(LineStep("lines", Path(0) + Path(2)));
    drawer.Draw({{0, 0}, {10, 0}});
    // One of two lines is covered, so each line counts for half.
    EXPECT_FLOAT_EQ(coverage, 0.5f);
    EXPECT_FLOAT_EQ(error, 0);
    drawer.Draw({{5, -4}, {10, -4}});  // a scribble elsewhere
    EXPECT_FLOAT_EQ(coverage, 0.5f);
    // Both strokes have 51 points and the second lies wholly off the lines, so 51 of 102 points
    // are errors. The coverage does not suffer from it.
    EXPECT_FLOAT_EQ(error, 0.5f);
    session->UndoLastDrawnLine();
    // Strays from the line at y 2 by at most 0.1.
    drawer.Draw({{0, 2.1f}, {5, 1.9f}, {10, 2.1f}});  // roughly is good enough
    EXPECT_FLOAT_EQ(coverage, 1);
    EXPECT_FLOAT_EQ(error, 0);
}

TEST_F(GuidedDrawing, ScoresAFilledShapeTheSameBeforeAndAfterComingBack) {
    Begin(kSquare + LineStep("line", Path(0)));
    drawer.Draw({{5, 1}, {7, 1}});
    session->UndoLastDrawnLine();
    EXPECT_EQ(error, 0);  // an empty page is no mistake
    ColourHalf();
    // The rows reach up to 1.75 of 4, which alone would be less than half; the width of the ink
    // brings it to a little more.
    EXPECT_GT(coverage, 0.5f);
    EXPECT_LT(coverage, 0.6f);
    EXPECT_LT(error, 0.01f);
    const float before = coverage;
    session->TryMoveToNextStep();
    EXPECT_EQ(coverage, 0);
    // The line step has no strokes, so the undo only leads back to the square. The result is
    // false, yet the square's score is there again, exactly as before.
    EXPECT_FALSE(session->UndoLastDrawnLine());
    EXPECT_EQ(coverage, before);
    session->TryMoveToNextStep();  // at once, before a frame has passed
    // Leaving the step a second time must store the same score, though no frame has passed in
    // which the hint could have been rebuilt.
    EXPECT_EQ(session->StepManager()->GetCompletedSteps()[0]->Similarity, before);
}

TEST_F(GuidedDrawing, ScoresAFilledShapeThatIsColouredBeforeItsHintIsThere) {
    BeginWithinThisFrame(kSquare + LineStep("line", Path(0)));
    // No frame has passed since the session began, so the square is coloured before its hint has
    // had a turn.
    ColourHalf();
    EXPECT_GT(coverage, 0.5f);
    session->TryMoveToNextStep();
    loop.StepFor(0.1);
    EXPECT_GT(session->StepManager()->GetCompletedSteps()[0]->Similarity, 0.5f);
    // The frames that pass after the move must not report the square's score as that of the line,
    // which is untouched.
    EXPECT_EQ(coverage, 0);  // of the next step
}

TEST_F(GuidedDrawing, GoesFromStepToStepAndBack) {
    Begin(LineStep("a", Path(0)) + LineStep("b", Path(1)) + LineStep("c", Path(2)));
    std::optional<float> accuracy;
    size_t lineCount = 0;
    std::vector<int> undone;
    session->UndoPerformed.Subscribe(this, [&](int completed) { undone.push_back(completed); });
    session->DrawCompleted.Subscribe(this, [&](const auto& lines, float a, const auto& steps) {
        accuracy = a;
        lineCount = lines.size();
        EXPECT_EQ(steps.size(), 3u);
    });

    // A step without strokes cannot be left, so this changes nothing and raises no progress.
    session->TryMoveToNextStep();  // nothing drawn yet
    EXPECT_EQ(CurrentStep().StepIndex, 0);
    drawer.Draw({{0, 0}, {10, 0}});
    session->TryMoveToNextStep();
    drawer.Draw({{0, 1}, {10, 1}});
    const auto second = drawer.Draw({{0, 1}, {4, 1}});
    // The second stroke of step 1, whose orders start above 100: the first has 101, this one 102.
    EXPECT_EQ(second->SortingOrder(), 102);
    EXPECT_EQ(second->SceneObject()->Parent()->Name(), "Step_01");

    EXPECT_TRUE(session->UndoLastDrawnLine());  // newest first
    EXPECT_FALSE(second->SceneObject());
    EXPECT_TRUE(session->UndoLastDrawnLine());
    // The third undo finds step 1 empty. It takes no stroke away but makes step 0 current, so the
    // number of completed steps goes from 1 to 0, as the list below shows.
    EXPECT_FALSE(session->UndoLastDrawnLine());  // back to the first step, whose stroke and hint are there
    EXPECT_EQ(CurrentStep().Lines.size(), 1u);
    EXPECT_TRUE(CurrentStep().StepHost->GetNode().GetBelow<LineRenderer>()->IsActive());
    EXPECT_FLOAT_EQ(coverage, 1);
    EXPECT_THAT(undone, ElementsAre(1, 1, 0));

    for (int y = 0; y < 3; ++y) {
        // Step 0 still has its stroke from before and needs no new one. The other two are drawn a
        // little beyond their middle, to x 5.05.
        if (y > 0) drawer.Draw({{0, static_cast<float>(y)}, {5.05f, static_cast<float>(y)}});
        session->TryMoveToNextStep();
    }
    // One value for each of the four moves forward, including the one that was undone and made
    // again; the undo itself raises none. Completing the last of three steps gives 1.5.
    EXPECT_THAT(drawingProgress, ElementsAre(0.5f, 0.5f, 1, 1.5f));
    ASSERT_TRUE(accuracy);
    // The places are at x 0, 1 and so on to 10. A stroke up to 5.05 covers those from 0 to 5, six
    // of eleven; the first step is covered fully, so the mean is about 0.70.
    EXPECT_FLOAT_EQ(*accuracy, (1 + 6.0f / 11 + 6.0f / 11) / 3);  // a straight line is tested at eleven places
    EXPECT_EQ(lineCount, 3u);
}

TEST_F(GuidedDrawing, BringsEachHintIntoViewAlsoOnTheWayBack) {
    Begin(LineStep("left", "<path d='M400 500 L600 500' stroke='#232B7A'/>") +
          LineStep("right", "<path d='M1400 500 L1600 500' stroke='#232B7A'/>"));
    const auto viewedPlace = [this] {
        // A little longer than the one second that the camera takes for its way.
        loop.StepFor(1.1);
        return Camera::Main()->GetNode().Position().x;
    };
    // The path runs from 400 to 600 on the page, which is x -6 to -4 in the world, with its middle
    // at -5.
    EXPECT_FLOAT_EQ(viewedPlace(), -5);
    drawer.Draw({{-6, 0}, {-4, 0}});
    session->TryMoveToNextStep();
    EXPECT_FLOAT_EQ(viewedPlace(), 5);
    session->UndoLastDrawnLine();
    EXPECT_FLOAT_EQ(viewedPlace(), -5);
}

TEST_F(GuidedDrawing, LetsStrokesThatMissTheLineDissolveOnlyWhenModerated) {
    for (const bool moderated : {false, true}) {
        Begin(LineStep("line", Path(0)), moderated);
        const auto miss = drawer.Draw({{1, 0}, {1, 4}, {10, 4}});  // only its beginning is near
        // A bool counts as 0 or 1 here: no vibration in the first round, one in the second.
        EXPECT_EQ(haptics.vibrations, moderated);
        EXPECT_EQ(CurrentStep().Lines.size(), moderated ? 0u : 1u);
        EXPECT_EQ(CurrentStep().DeletedLines.size(), moderated ? 1u : 0u);
        loop.StepFor(0.9);
        // The rejected stroke takes about a second to dissolve. Its node is still there after 0.9
        // seconds and gone after 1.1, while the unmoderated one stays.
        EXPECT_TRUE(miss->SceneObject());
        loop.StepFor(0.2);
        EXPECT_EQ(miss->SceneObject() == nullptr, moderated);
        // The session goes before the next round, which builds a new one with its own camera and
        // container.
        session->GetNode().Destroy();
    }
}

TEST_F(GuidedDrawing, LetsAModeratedStrokeStayWhenEnoughOfItFits) {
    const std::string line = LineStep("line", Path(0));
    const struct {
        std::string step;
        Vec3 from, to;
        bool stays;
    } cases[] = {
        {line, {1, 0.15f}, {9, 0.15f}, true}, {line, {1, 0.17f}, {9, 0.17f}, false},
        {line, {1, 0}, {1, 0.7f}, true},      {line, {1, 0}, {1, 0.9f}, false},  // 24 % and 18 % of the points are near
        {kSquare, {3, 2}, {9, 2}, true},      {kSquare, {3.5f, 2}, {9, 2}, false},
    };
    // The level strokes put the limit of nearness between 0.15 and 0.17 from the line. The upright
    // ones leave the line, so only their lowest points are near. For the square, the share inside
    // it counts: x 3 to 4 is a sixth of the way from 3 to 9, while 3.5 to 4 is only an eleventh of
    // the way from 3.5 to 9.
    for (const auto& [step, from, to, stays] : cases) {
        Begin(step, true);
        // The fixture's haptics are shared by all rounds, so the count starts again for each case.
        haptics.vibrations = 0;
        drawer.Draw({from, to});
        EXPECT_EQ(CurrentStep().Lines.size(), stays ? 1u : 0u) << from.x << ", " << from.y << " to " << to.y;
        EXPECT_EQ(haptics.vibrations, !stays);
        session->GetNode().Destroy();
    }
}

TEST_F(GuidedDrawing, ClearsAModeratedStepThatIsNearlyAllOffTheMark) {
    Begin(LineStep("line", Path(0)), true);
    int cleared = 0;
    session->OnRemoveLineAnimated.Subscribe(this, [&] { ++cleared; });
    // One piece makes 2 points and six pieces make 7, so few points decide the error below.
    drawer.Draw({{0, 0}, {3, 0}}, 0, 1);
    drawer.Draw({{0, 4}, {3, 4}}, 0, 6);  // too short to be turned away alone
    // The 7 points of the second stroke are off, out of 2 + 7. That is about 0.78 and not yet
    // enough to clear the step.
    EXPECT_FLOAT_EQ(error, 7.0f / 9);
    drawer.Draw({{0, 4}, {3, 4}}, 0, 6);
    // The third stroke brings the error to 14 of 16, or 0.875, and the whole step is cleared: the
    // event comes once for each of the three strokes, the good one included. There is no
    // vibration, unlike for a stroke that is rejected alone.
    EXPECT_EQ(cleared, 3);
    EXPECT_EQ(haptics.vibrations, 0);
    EXPECT_EQ(CurrentStep().DeletedLines[0].DeletedBy, DeletionReason::AutoClearByError);
    EXPECT_FLOAT_EQ(error, 0);
}

TEST_F(GuidedDrawing, StampsTheTimesOfStrokes) {
    Begin(LineStep("line", Path(0)));
    loop.StepFor(2);
    const auto first = drawer.Draw({{0, 0}, {5, 0}}, 500);
    // Begin has let one frame pass, so the stroke ends about 2017 ms after the start and began 500
    // ms earlier.
    EXPECT_NEAR(first->StartMs, 1517, 20);
    // No stroke came before, so the pause is counted from the start of the session.
    EXPECT_EQ(first->PauseBeforeMs, first->StartMs);
    loop.StepFor(1);
    const auto second = drawer.Draw({{5, 0}, {10, 0}}, 400);
    // A second lies between the two ends, and 400 ms of it were spent drawing.
    EXPECT_NEAR(second->PauseBeforeMs, 600, 2);
    EXPECT_NEAR(second->EndMs - first->EndMs, 1000, 2);
    // A minute of drawing is longer than the session has lasted, so the start is held at 0.
    EXPECT_EQ(drawer.Draw({{5, 0}, {10, 0}}, 60000)->StartMs, 0);
}

TEST_F(GuidedDrawing, KeepsABrushChosenInTheMiddleOfAStrokeForTheNextOne) {
    // The insertion at 3 comes right after "<g ", so the attribute lands in the opening tag of the
    // second step.
    Begin(LineStep("line", Path(0)) + LineStep("neon", Path(1)).insert(3, "data-line-type='NeonLine' "));
    session->UpdateBrushForStepDrawing(LineDrawnType::Fill);  // not one to choose
    EXPECT_EQ(drawer.settings->lineType, LineDrawnType::Contour);
    drawer.isDrawing = true;
    session->UpdateBrushForStepDrawing(LineDrawnType::StampCrayon);
    // The stroke is still under way, so the choice waits and the drawer keeps its brush.
    EXPECT_EQ(drawer.settings->lineType, LineDrawnType::Contour);
    drawer.isDrawing = false;
    drawer.Draw({{0, 0}, {10, 0}});
    // Draw has raised the event with isDrawing off, so the session took up the waiting brush once
    // it had filed the stroke. The stroke itself keeps the brush it was begun with.
    EXPECT_EQ(drawer.settings->lineType, LineDrawnType::StampCrayon);
    EXPECT_EQ(CurrentStep().Lines[0].LineSettings->lineType, LineDrawnType::Contour);

    session->UpdateLineColor({0, 1, 0});
    // A filed stroke has settings of its own, which later changes to the drawer's do not reach.
    EXPECT_NE(CurrentStep().Lines[0].LineSettings->lineColor, drawer.settings->lineColor);
    session->TryMoveToNextStep();
    session->UpdateBrushForStepDrawing(LineDrawnType::StampCrayon);
    // On a neon step another brush is not taken up, and the drawer keeps the step's own.
    EXPECT_EQ(drawer.settings->lineType, LineDrawnType::NeonLine);
}

TEST_F(GuidedDrawing, TakesUpThatBrushAlsoWhenTheStrokeIsGivenUp) {
    Begin(LineStep("line", Path(0)));
    // No LineDrawn is raised here, as for a stroke that is given up. Only the session's late
    // update, in the frame that passes, can notice that drawing has ended.
    const auto afterGivingUp = [&](const std::function<void()>& choose) {
        drawer.isDrawing = true;
        choose();
        drawer.isDrawing = false;
        loop.Step();
        return drawer.settings->lineType;
    };
    EXPECT_EQ(afterGivingUp([&] { session->UpdateBrushForStepDrawing(LineDrawnType::StampCrayon); }),
              LineDrawnType::StampCrayon);
    EXPECT_EQ(afterGivingUp([&] { session->ClearBrushOverrideForCurrentStep(); }), LineDrawnType::Contour);
}

TEST_F(GuidedDrawing, BringsBackWhatWasDrawnInARoom) {
    Begin(kSquare + LineStep("a", Path(0)) + LineStep("b", Path(1)));
    std::vector<FinalStrokeData> strokes{
        RoomStroke(1, 1, {0, 5, 10}, 0), RoomStroke(2, 2, {0, 10}, 1),  // another player's
        RoomStroke(1, 2, {0}, 1), RoomStroke(1, 2, {0, 1e30f}, 1)       // no line, and no sense
    };
    // Twenty rows across the square, from y 0.1 to 3.9. Their step index of -1 is taken as 0.
    for (float y = 0.1f; y < 4; y += 0.2f) strokes.push_back(RoomStroke(1, -1, {0, 4}, y));
    for (int snapshot = 0; snapshot < 2; ++snapshot) {  // every later snapshot has all of it again
        session->RestoreRealtimeFinalStrokes(strokes, 1);
        loop.Step();
        // Restoring the same strokes again must replace the earlier ones and not add to them.
        EXPECT_EQ(container->GetStepRoot(1)->Children().size(), 1u);
    }
    // Nothing usable came back for step 2: one stroke is another player's, one has a single point,
    // and one goes absurdly far. So step 1 is the furthest.
    EXPECT_EQ(CurrentStep().StepIndex, 1);
    EXPECT_FLOAT_EQ(coverage, 1);
    EXPECT_GT(session->StepManager()->GetCompletedSteps()[0]->Similarity, 0.95f);
    EXPECT_FLOAT_EQ(drawingProgress.back(), 0.5f);
    const LineData& line = CurrentStep().Lines[0];
    EXPECT_FLOAT_EQ(line.DrawnLine->Width(), 0.14f * kInkWidthMul);
    EXPECT_EQ(line.LineSettings->lineType, LineDrawnType::StampWatercolor);
    // The first stroke of its step, just as if it had been drawn there: 100 + 1.
    EXPECT_EQ(line.DrawnLine->SortingOrder(), 101);
    EXPECT_TRUE(line.DrawnLine->TryGetSceneComponent<LineMeshRenderer>()->IsStampMode());
}

// The room has kept little more of it than the turns. Where points are far apart, the sketchbook rounds those off
// beyond their tips.
TEST_F(GuidedDrawing, AShadingThatCameBackIsSavedAsItWas) {
    Begin(LineStep("line", Path(0)));
    FinalStrokeData shading = RoomStroke(1, 0, {}, 0);
    // Odd rows run from right to left, so that the stroke turns at x 0 and x 3 in one unbroken
    // zigzag: 0, 3, then 3, 0, then 0, 3. It has 190 points, two for each row.
    for (int row = 0; row < 95; ++row) {
        for (const float x : {0.0f, 3.0f}) {
            shading.xs.push_back(row % 2 == 0 ? x : 3 - x);
            shading.ys.push_back(0.1f * static_cast<float>(row));
        }
    }
    shading.lineType = static_cast<int>(LineDrawnType::Contour);
    session->RestoreRealtimeFinalStrokes({shading}, 1);
    const Task<DrawingData> saving = DrawingSnapshotService().BuildSnapshotAsync({&CurrentStep()}, {});
    // Saving is a task that goes on over several frames, so the loop has to run until it is done,
    // for 10 seconds at the most.
    ASSERT_TRUE(loop.StepUntil([&] { return saving.IsDone(); }, 10));
    const std::vector<Vec3> replayed = ReplayTuning::GetSmoothedPoints(saving.Result().Lines.at(0));
    const auto [left, right] = std::ranges::minmax(replayed, {}, &Vec3::x);
    // The turns must still lie at x 0 and 3 after saving and smoothing; rounding that went beyond
    // them would show here.
    EXPECT_NEAR(left.x, 0, 0.03f);
    EXPECT_NEAR(right.x, 3, 0.03f);
}

// No number of theirs is absurd, but looking at every cell of the grid around such a way takes seconds for each.
TEST_F(GuidedDrawing, IsNotHeldUpByStrokesFromARoomThatGoFarAndWide) {
    Begin(kSquare + LineStep("line", Path(0)));
    std::vector<FinalStrokeData> strokes;
    for (int step = 0; step < 2; ++step) {
        // Each stroke goes 2000 units out and the same way back, at y 2, which crosses the square
        // in the middle.
        strokes.insert(strokes.end(), 20, RoomStroke(1, step, {-1000, 1000, -1000}, 2));
    }
    session->RestoreRealtimeFinalStrokes(strokes, 1);
    // Twenty strokes on the same row cover no more than one does, about a tenth of the square.
    EXPECT_NEAR(session->StepManager()->GetCompletedSteps()[0]->Similarity, 0.1f, 0.03f);
    ASSERT_EQ(CurrentStep().Lines.size(), 20u);
    EXPECT_LT(CurrentStep().Lines[0].DrawnLine->Points().size(), 3000u) << "a room may keep thousands of them";
    // The line lies at y 0 and the strokes at y 2, so none of their points is near it.
    EXPECT_FLOAT_EQ(error, 1);
}

TEST_F(GuidedDrawing, CompletesATemplateWithoutSteps) {
    container = &Node::Create("DrawnStepsRoot").Add<DrawnStepsContainer>();
    session = &Node::Create("Empty").Add<GuidedDrawingSession>();
    // Construct drops this empty entry, which leaves a session without steps.
    session->renderables.emplace_back();  // a step that isn't there
    session->Construct(&drawer, &haptics, &lineTypes, container, false);
    session->BeginSession();
    bool completed = false;
    session->DrawCompleted.Subscribe(this, [&](const auto&, float accuracy, const auto&) {
        completed = true;
        EXPECT_EQ(accuracy, 0);
    });
    // There is no current step, so the drawing completes without a stroke, and the accuracy is 0
    // and not the result of a division by zero.
    session->TryMoveToNextStep();
    EXPECT_TRUE(completed);
}

TEST(DrawnStepsContainer, FindsItsStepsByTheirNames) {
    const std::pair<const char*, std::optional<int>> names[] = {{"Step_00", 0},    {"Step_5", 5},  {"Step_005", 5},
                                                                {"Step_123", 123}, {"Step_x", {}}, {"step_05", {}},
                                                                {"Step_", {}}};
    for (const auto& [name, index] : names) {
        EXPECT_EQ(DrawnStepsContainer::TryParseStepRootIndex(name), index) << name;
    }
    FrameLoop loop;
    auto& container = Node::Create("Root").Add<DrawnStepsContainer>();
    // Made without the container's knowledge, so that it can only be found by its name.
    Node::Create("Step_07", &container.GetNode());
    EXPECT_EQ(container.GetOrCreateStepRoot(12)->Name(), "Step_12");
    EXPECT_EQ(container.GetStepRoot(3), nullptr);
    // Finds the node made above and does not make a second one with the same name.
    EXPECT_EQ(container.GetOrCreateStepRoot(7)->Name(), "Step_07");
    // Step 7 became known after step 12 but comes first, as the order follows the index.
    EXPECT_EQ(container.GetOrderedStepRoots().front()->Name(), "Step_07");
    // Steps 7 and 12. The search for step 3 found nothing and must not have left an entry behind.
    EXPECT_EQ(container.StepCount(), 2);
}

}  // namespace
}  // namespace quenrel

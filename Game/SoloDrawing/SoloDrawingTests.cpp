// A drawing from the tap on it to its result, with whatever may come between.
#include <gtest/gtest.h>

#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/Robot.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/IProgressService.h"
#include "Game/DrawScripts/DrawnLine.h"
#include "Game/DrawingLibrary/GroupPreviewState.h"
#include "Game/DrawingLibrary/IDrawingDataService.h"
#include "Game/DrawingLibrary/IDrawingSaveService.h"
#include "Game/GameApp.h"
#include "Game/GuidedDrawing/GuidedDrawingSession.h"
#include "Game/Infrastructure/IAppNotificationService.h"
#include "Game/Infrastructure/StateMachine.h"
#include "Game/Services/AbsentServices.h"
#include "Game/Services/DevicePerformanceManager.h"
#include "Game/SoloDrawing/DrawBootstrapState.h"
#include "Game/SoloDrawing/DrawCompleteHUD.h"
#include "Game/SoloDrawing/DrawCompleteState.h"
#include "Game/SoloDrawing/DrawLoopState.h"

namespace quenrel {
namespace {

// Adverts that stay until the test closes them.
struct Adverts : AbsentAdService {
    // Static, because the container makes the service itself and the tests reach its state through
    // the type. It outlives a test, so the fixture clears the list.
    static inline std::vector<InterstitialSlot> shown;
    static inline CompletionSource<bool> closed;
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) override {
        shown.push_back(slot);
        // Each advert gets a source of its own. A test has to step the loop until the advert is up
        // before it sets a result, or the result goes to the one before.
        closed = {};
        return OrCancelled(closed.GetTask(), ct);
    }
};
struct ShareSheet : AbsentShareService {
    static inline int opened = 0;
    // Counts only if the picture's file is there, so a count of 1 also shows that it was written.
    void ShareGeneratedImage(const std::string& file) override { opened += Files::Exists(file); }
};

// Runs the whole game without waiting for real time: it moves on only when a test or its robot
// steps the loop. Each test begins in the preview of a group, with nothing saved or counted yet.
class SoloDrawingTests : public testing::Test {
protected:
    SoloDrawingTests() {
        Adverts::shown.clear();
        ShareSheet::opened = 0;
        // Folders and performance level are set before the game is made, so that its services find
        // them from the start.
        Files::UseFolders(_folder / "data", _folder / "cache");
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        game = std::make_unique<GameApp>(nullptr, [](Container& services) {
            services.Single<IAdService, Adverts>();
            services.Single<IShareService, ShareSheet>();
        });
        game->loop.StepFor(3);
        states().Enter<GroupPreviewState>(group());
        game->loop.StepFor(1);
    }

    StateMachine& states() { return game->services.Get<StateMachine>(); }
    IProgressService& progress() { return game->services.Get<IProgressService>(); }
    const PreviewGroupConfig* group() { return game->services.Get<IDrawingDataService>().GetGroupById("PixelArt"); }
    template <class State>
    bool IsIn() {
        // Without an active state the cast gives null too, and the answer is false.
        return dynamic_cast<State*>(states().ActiveState()) != nullptr;
    }
    void Open(size_t item = 0) {
        states().Enter<DrawBootstrapState>(DrawStartContext{"PixelArt", &group()->previewItems[item]});
    }
    // A stroke in every step, and on to the next.
    void Draw() {
        Robot robot(game->loop);
        // Asks for the current step each time instead of counting, so it fits a drawing of any
        // length. It ends only when no step is left: a NextButton that doesn't lead on would keep
        // it going.
        while (World::Current().Find<GuidedDrawingSession>()->StepManager()->CurrentStep()) {
            robot.Sleep(1.1);
            robot.Play("stroke 900,500 1000,500\ntap NextButton");
        }
    }

    LogCapture log;
    std::unique_ptr<GameApp> game;

private:
    TemporaryFolder _folder;
};

TEST(Experience, GrowsWithLinesAndAccuracy) {
    // Even no lines at no accuracy give 5, which is why the test of a whole drawing can expect at
    // least that much.
    const std::tuple<size_t, float, int> cases[] = {{3, 0.85f, 8}, {10, 0.25f, 7}, {25, 1, 15}, {0, 0, 5}};
    for (const auto& [lines, accuracy, experience] : cases) {
        EXPECT_EQ(DrawCompleteState::CalculateExperience(lines, accuracy), experience) << lines << ' ' << accuracy;
    }
}

TEST_F(SoloDrawingTests, SavesWhatWasDrawnAndCountsIt) {
    Open();
    game->loop.StepFor(0.2);
    ASSERT_TRUE(IsIn<DrawLoopState>());
    // One stroke more than needed, taken back again: it has to turn up below as the single line
    // deleted by Undo, kept in the save and not dropped.
    Robot(game->loop).Play("sleep 1\nstroke 900,500 1000,500\ntap BackButton");
    Draw();
    game->loop.StepFor(2);
    EXPECT_TRUE(IsIn<DrawCompleteState>());
    EXPECT_TRUE(Adverts::shown.empty()) << "the first drawing is free of them";

    const std::vector<DrawingMetadata> saved = game->services.Get<IDrawingSaveService>().GetSavedDrawings();
    // Has to stop the test when it fails, since the first entry is read right after it.
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(saved[0].Title, group()->previewItems[0].drawingId);
    EXPECT_GT(saved[0].DrawingDuration.Seconds(), 4);
    const auto drawing = game->services.Get<IDrawingSaveService>().LoadDrawing(saved[0].Id);
    ASSERT_TRUE(drawing && drawing->Data.FinalAnimationPlan);
    EXPECT_FALSE(drawing->Data.FinalAnimationPlan->Parts.empty());
    const auto isUndone = [](const LineDataForSave& line) { return line.DeletedBy == DeletionReason::Undo; };
    EXPECT_EQ(std::ranges::count_if(drawing->Data.Lines, isUndone), 1);
    EXPECT_EQ(progress().GetCompletedDrawingsCount(), 1);
    EXPECT_GE(progress().GetExperience(), 5);
}

TEST_F(SoloDrawingTests, LeavingGivesTheDrawingUpAtAnyMoment) {
    // Starting a drawing is spread over several frames, so leaving after each of these counts
    // catches it at another point; 0 leaves before a single step. All rounds share one game, and
    // what one leaves behind would disturb the next.
    for (const int frames : {0, 1, 2, 3, 4, 6, 20}) {
        SCOPED_TRACE(frames);
        Open();
        for (int i = 0; i < frames; ++i) game->loop.Step();
        states().Enter<GroupPreviewState>();
        game->loop.StepFor(1);
        EXPECT_TRUE(IsIn<GroupPreviewState>());
        EXPECT_EQ(World::Current().SceneName(), "GroupPreview");
        EXPECT_EQ(World::Current().Find<GuidedDrawingSession>(), nullptr);
    }
    // While it is being saved, too.
    Open();
    game->loop.StepFor(0.5);
    Draw();
    // Nothing steps the loop between the end of Draw and this. The two seconds after it give a
    // save that wasn't stopped the time to show up in the list or the count.
    states().Enter<GroupPreviewState>();
    game->loop.StepFor(2);
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    EXPECT_TRUE(game->services.Get<IDrawingSaveService>().GetSavedDrawings().empty());
    EXPECT_EQ(progress().GetCompletedDrawingsCount(), 0);
}

TEST_F(SoloDrawingTests, OfTwoTapsTheSecondCounts) {
    Open(0);
    // One step lets the first start get under way, so the second has to replace it and not merely
    // come first. A single session at the end shows that nothing of the first was left.
    game->loop.Step();
    Open(1);
    game->loop.StepFor(0.5);
    EXPECT_TRUE(IsIn<DrawLoopState>());
    EXPECT_NE(World::Current().FindNode(group()->previewItems[1].drawingId), nullptr);
    EXPECT_EQ(World::Current().FindAll<GuidedDrawingSession>().size(), 1u);
}

TEST_F(SoloDrawingTests, AnAdvertBeforeTheDrawingWaitsForThePlayer) {
    // One finished drawing is enough to make an advert due at the start; with none, as in the test
    // of saving, there is none.
    progress().IncrementCompletedDrawings();
    game->loop.SetFocus(false);
    Open();
    game->loop.StepFor(1);
    EXPECT_TRUE(Adverts::shown.empty()) << "nobody is looking";
    game->loop.SetFocus(true);
    game->loop.StepFor(1);
    EXPECT_EQ(Adverts::shown, std::vector{InterstitialSlot::Start});
    EXPECT_TRUE(IsIn<DrawBootstrapState>());
    EXPECT_EQ(World::Current().FindNode("BlockingOverlayText")->Get<Label>()->GetText(), "Loading…");
    EXPECT_TRUE(Pointer::IsOverUi({900, 500})) << "no stroke begins before all is ready";

    game->loop.SetFocus(false);
    // Ends without success while the game is out of focus. The state must neither go on to the
    // drawing nor show anything yet; once the player is back a second advert comes, and only its
    // result leads on.
    Adverts::closed.TrySetResult(false);
    game->loop.StepFor(1);
    EXPECT_TRUE(IsIn<DrawBootstrapState>());
    game->loop.SetFocus(true);
    game->loop.StepFor(1);
    EXPECT_EQ(Adverts::shown.size(), 2u) << "it ended while the player was away";
    Adverts::closed.TrySetResult(true);
    game->loop.StepFor(0.1);
    EXPECT_TRUE(IsIn<DrawLoopState>());
    EXPECT_FALSE(Pointer::IsOverUi({900, 500}));
}

TEST(Result, AWideDrawingFitsBetweenTheBoxes) {
    const FrameLoop loop;
    auto& line = Node::Create("Line").Add<LineRenderer>();
    line.SetPositions({{-6.5f, 0}, {6.5f, 0}});
    const std::vector lines{DrawnLine::FromEngineLine(&line)};
    EXPECT_EQ(DrawCompleteHUD::CameraSizeFor(lines, 7, {1920, 1080}), 7);
    // The camera's size is half the height it sees, hence 540 of 1080 pixels. At the usual 7 the
    // 13 units would take 1003 pixels, more than the 840 between the boxes. So the size must be
    // above 8.36, and below 10.03 to keep the drawing wider than 700.
    const float pixelsPerUnit = 540 / DrawCompleteHUD::CameraSizeFor(lines, 7, {1440, 1080});
    EXPECT_LT(13 * pixelsPerUnit, 1440 - 2 * 300);
    EXPECT_GT(13 * pixelsPerUnit, 700);
}

// Enters the result directly with a payload of its own instead of drawing first. The loop isn't
// stepped after that, so the tests count their seconds from the moment the result begins.
class ResultTests : public SoloDrawingTests {
protected:
    // The result of the third drawing, with the advert that is due then.
    ResultTests() {
        for (int i = 0; i < 2; ++i) progress().IncrementCompletedDrawings();
        Open();
        game->loop.StepFor(0.5);
        // Ends the advert at the start of the drawing. The list is cleared afterwards, so the
        // tests see only what the result itself brings.
        Adverts::closed.TrySetResult(false);
        game->loop.StepFor(0.5);
        Adverts::shown.clear();
        std::vector<std::shared_ptr<DrawnLine>> lines{
            DrawnLine::FromEngineLine(&Node::Create("Line").Add<LineRenderer>())};
        states().Enter<DrawCompleteState>(
            DrawCompletePayload{.Lines = lines, .Context = {"PixelArt", &group()->previewItems[0]}, .Accuracy = 0.5f});
    }
    bool MayTap(const char* button) {
        // Looks only below the result's HUD, so a button of the same name elsewhere can't answer
        // for it.
        return World::Current().FindNode("DrawCompleteHUD")->FindBelow(button)->Get<Button>()->IsInteractable();
    }
};

TEST_F(ResultTests, TheButtonsWaitForTheAdvertAndComeBack) {
    // The advert comes between 1.5 and 1.7 seconds after the result, and the buttons are locked
    // even before it is there.
    game->loop.StepFor(1.5);
    EXPECT_TRUE(Adverts::shown.empty());
    EXPECT_FALSE(MayTap("MenuButton"));
    game->loop.StepFor(0.2);
    EXPECT_EQ(Adverts::shown, std::vector{InterstitialSlot::Complete});
    EXPECT_FALSE(MayTap("MenuButton"));
    // Nobody closes the advert here, so only a time limit within these 81 seconds can free the
    // buttons.
    game->loop.StepFor(81);
    EXPECT_TRUE(MayTap("MenuButton")) << "an advert that never ends is given up";
}

TEST_F(ResultTests, AfterASleepTheWaitForTheAdvertStartsOver) {
    game->loop.StepFor(0.5);
    game->loop.SetFocus(false);
    game->loop.StepFor(100);
    EXPECT_TRUE(Adverts::shown.empty());
    game->loop.SetFocus(true);
    // Together with the 0.5 before the sleep this makes 2 seconds in focus, more than the 1.7 that
    // were enough in the test above. Still no advert: the wait counts from the return, and ends by
    // 1.8.
    game->loop.StepFor(1.5);
    EXPECT_TRUE(Adverts::shown.empty());
    game->loop.StepFor(0.3);
    EXPECT_EQ(Adverts::shown.size(), 1u);
    Adverts::closed.TrySetResult(true);
    game->loop.StepFor(0.1);
    EXPECT_TRUE(MayTap("MenuButton"));
}

TEST_F(ResultTests, OneShareSheetAtATimeAndNoneOverAnAdvert) {
    // Raises the click itself, past the pointer and any lock on the button, so what is tested is
    // the handling of the click.
    const auto share = [&] { World::Current().FindNode("ShareButton")->Get<Button>()->Clicked.Raise(); };
    // Long enough for the advert to be up, so the first share falls into its time and must come to
    // nothing.
    game->loop.StepFor(2);
    share();
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 0);
    Adverts::closed.TrySetResult(true);
    game->loop.StepFor(0.1);
    share();
    // A second click with no step between them, before the first can have finished.
    share();
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 1);
    share();
    // Leaves in the same moment as the click; a picture that is ready only later must not open a
    // sheet over the next screen.
    states().Enter<GroupPreviewState>();
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 1) << "the player has gone on";
}

}  // namespace
}  // namespace quenrel

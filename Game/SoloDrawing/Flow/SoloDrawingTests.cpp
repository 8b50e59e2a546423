// A drawing from the tap on it to its result, with whatever may come between.
#include <gtest/gtest.h>

#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/Robot.h"
#include "Engine/UI/Devices.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/App/UIFactory.h"
#include "Game/DrawScripts/Effects/MovingInk.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Packs/IAssetPackDeliveryService.h"
#include "Game/DrawingLibrary/Packs/IDrawingContentLocator.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSnapshotService.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Services/Outreach/ShareService.h"
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"
#include "Game/SoloDrawing/Flow/DrawCompleteHUD.h"
#include "Game/SoloDrawing/Flow/DrawCompleteState.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"
#include "Game/SoloDrawing/Result/Firework.h"
#include "Game/Testing/MovingPicture.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

// Adverts that stay until the test closes them.
struct Adverts : IAdService {
    // Static, because the container makes the service and a test holds no pointer to it. The list
    // outlives a test, so the fixture clears it.
    static inline std::vector<InterstitialSlot> shown;
    static inline CompletionSource<bool> closed;
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) override {
        shown.push_back(slot);
        // A new source for this advert, so that the result of an earlier one can't end it at once.
        // A test that sets closed therefore ends the latest advert.
        closed = {};
        return OrCancelled(closed.GetTask(), ct);
    }
};
struct ShareSheet : ShareService {
    using ShareService::ShareService;
    static inline int opened = 0;
    // Adds 1 if the picture's file is there at this moment and 0 if not, so a sheet opened without
    // a file fails the count.
    void ShareGeneratedImage(const std::string& file) override { opened += Files::Exists(file); }
};

class SoloDrawingTests : public RunningGame {
protected:
    // The statics are reset before the game starts, as they carry over from the test before. A
    // test then begins with the group on screen, one second in.
    SoloDrawingTests() {
        Adverts::shown.clear();
        ShareSheet::opened = 0;
        Start();
        states().Enter<GroupPreviewState>(group());
        game->loop.StepFor(1);
    }

    // Or again, with the same player, up to the main menu.
    void Start(const std::function<void(Container&)>& adapt = [](Container&) {}) {
        // What a test registers through adapt comes last, after the adverts and the share sheet.
        Launch([&](Container& services) {
            services.Single<IAdService, Adverts>();
            services.Single<IShareService, ShareSheet>();
            adapt(services);
        });
        game->loop.StepFor(3);
        // Has to be subscribed again after a launch. The list isn't emptied here, so banners from
        // before a second Start stay in it.
        game->services.Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.DedupKey); });
    }

    StateMachine& states() { return game->services.Get<StateMachine>(); }
    IProgressService& progress() { return game->services.Get<IProgressService>(); }
    // Looked up at each call, so that after a second Start the pointer comes from the game that is
    // running now.
    const PreviewGroupConfig* group() { return game->services.Get<IDrawingDataService>().GetGroupById("PixelArt"); }
    void Open(size_t item = 0) {
        states().Enter<DrawBootstrapState>(DrawStartContext{"PixelArt", &group()->previewItems[item]});
    }
    // A stroke in every step, and on to the next.
    void Draw() {
        // The session must exist already, as the result of Find is used unchecked; callers step
        // the loop after Open for that reason. CurrentStep gives null once the last step is done,
        // and that ends the loop.
        Robot robot(game->loop);
        while (World::Current().Find<GuidedDrawingSession>()->StepManager()->CurrentStep()) {
            robot.Sleep(1.1);
            robot.Play("stroke 900,500 1000,500\ntap NextButton");
        }
    }

    // The result of a drawing with so many lines.
    void ShowResult(size_t lineCount, float accuracy, double seconds = 0) {
        // One line is enough for a result with many: the list holds lineCount pointers to the same
        // one. The state is entered directly, so no drawing and no saving comes before it.
        const auto line = DrawnLine::FromEngineLine(&Node::Create("Line").Add<LineRenderer>());
        states().Enter<DrawCompleteState>(DrawCompletePayload{.Lines = std::vector(lineCount, line),
                                                              .Context = {"PixelArt", &group()->previewItems[0]},
                                                              .DrawingDuration = seconds,
                                                              .Accuracy = accuracy});
    }

    LogCapture log;
    std::vector<std::string> banners;
};

TEST_F(SoloDrawingTests, SavesWhatWasDrawnBringsItToLifeAndCountsIt) {
    Open();
    game->loop.StepFor(0.2);
    ASSERT_TRUE(IsIn<DrawLoopState>());
    // This stroke is taken back, but it isn't lost: the saved data must still hold it, marked as
    // undone, which is the one line counted below.
    Play("sleep 1\nstroke 900,500 1000,500\ntap BackButton");
    Draw();
    game->loop.StepFor(2);
    EXPECT_TRUE(IsIn<DrawCompleteState>());
    EXPECT_TRUE(IsPictureMoving(game->loop));
    EXPECT_TRUE(Adverts::shown.empty()) << "the first drawing is free of them";

    const std::vector<DrawingMetadata> saved = game->services.Get<IDrawingSaveService>().GetSavedDrawings();
    ASSERT_EQ(saved.size(), 1u);
    EXPECT_EQ(saved[0].Title, group()->previewItems[0].drawingId);
    // The duration is stored in ticks, so the bound is four seconds.
    EXPECT_GT(saved[0].DrawingDuration.ticks, 4 * kTicksPerSecond);
    const auto drawing = game->services.Get<IDrawingSaveService>().LoadDrawing(saved[0].Id);
    ASSERT_TRUE(drawing && drawing->Data.FinalAnimationPlan);
    EXPECT_FALSE(drawing->Data.FinalAnimationPlan->Parts.empty());
    const auto isUndone = [](const LineDataForSave& line) { return line.DeletedBy == DeletionReason::Undo; };
    EXPECT_EQ(std::ranges::count_if(drawing->Data.Lines, isUndone), 1);
    EXPECT_EQ(progress().GetCompletedDrawingsCount(), 1);
    EXPECT_GE(progress().GetExperience(), 5);
}

TEST_F(SoloDrawingTests, AfterTheLastStepTheToolsLeaveAndTheCameraGlidesBack) {
    Open();
    game->loop.StepFor(0.2);
    Draw();
    const Camera& camera = *Camera::Main();
    // Counted after the last step is done, while the game HUD is still up. A stroke made now must
    // not add a TileMap.
    const size_t strokes = World::Current().FindAll<TileMap>().size();
    Robot(game->loop).Draw(Robot::Tool::Mouse, {{300, 300}, {400, 300}});
    EXPECT_EQ(World::Current().FindAll<TileMap>().size(), strokes) << "that one would be in no file";
    EXPECT_NE(World::Current().FindNode("GameHUD"), nullptr);
    // From the stray stroke on, the HUD is gone by 0.2 s, the result is there by 0.6 s with the
    // camera still on its way, and by 0.9 s the camera rests at its place. A change to one of
    // these times moves the checks after it.
    game->loop.StepFor(0.2);
    EXPECT_EQ(World::Current().FindNode("GameHUD"), nullptr);
    game->loop.StepFor(0.4);
    EXPECT_TRUE(IsIn<DrawCompleteState>());
    EXPECT_NE(camera.GetNode().Position(), Vec3(0, 0, -10));
    game->loop.StepFor(0.3);
    EXPECT_EQ(camera.GetNode().Position(), Vec3(0, 0, -10));
}

TEST_F(SoloDrawingTests, OnlyTheLastStepHasTheFinishButton) {
    Open();
    game->loop.StepFor(0.2);
    // Read from the widget at each call, since the sprite changes during the test.
    const auto icon = [] { return Widget<Image>("ImageArrow").GetSprite(); };
    const auto arrow = icon();
    // Ends on the last step before its button is tapped, so the drawing is still open for the
    // checks that follow.
    while (!World::Current().Find<GuidedDrawingSession>()->StepManager()->IsLastStep()) {
        EXPECT_EQ(icon(), arrow);
        Play("stroke 900,500 1000,500\ntap NextButton");
    }
    EXPECT_NE(icon(), arrow);
    // Nothing is drawn in the last step yet, so the button leads to the step before instead of
    // taking back a stroke, and the arrow returns.
    Play("tap BackButton");
    EXPECT_EQ(icon(), arrow);
}

TEST_F(SoloDrawingTests, WheelAndMiddleButtonMoveTheView) {
    Open();
    game->loop.StepFor(1.5);
    const Camera& camera = *Camera::Main();
    const float size = camera.orthographicSize;
    MouseState& mouse = Devices::Current().mouse;
    mouse.present = true;
    mouse.position = {900, 500};
    mouse.scroll = 120;
    game->loop.Step();
    // A smaller orthographic size shows less of the world, so this turn of the wheel brings the
    // paper nearer.
    EXPECT_LT(camera.orthographicSize, size);

    // Notes the world point under the mouse at 900,500. After the drag to 1100,600 the same point
    // must lie under the mouse again.
    const Vec3 held = camera.ScreenToWorld(mouse.position);
    // Without this the next frame would zoom once more and the point would shift for another
    // reason than the drag.
    mouse.scroll = 0;
    mouse.middle = true;
    mouse.position = {1100, 600};
    game->loop.Step();
    EXPECT_LT(Distance(camera.ScreenToWorld(mouse.position), held), 0.001f) << "the paper goes with the mouse";
    // Lets go of the middle button and takes the mouse away, so that nothing stays pressed.
    mouse = {};
}

TEST_F(SoloDrawingTests, TheResultIsShownAndItsExperienceKept) {
    Open();
    game->loop.StepFor(0.2);
    // The time is cut, not rounded: 75.9 s are shown as 01:15. The accuracy 0.85 becomes 85.0%.
    ShowResult(3, 0.85f, 75.9);
    // The two waits fit the flight of the orbs. The first rises after 1.6 s and flies at least 1.7
    // s, so at 2 s the counter still says 0. The eighth rises at 1.6 + 7 × 0.1 = 2.3 s and flies
    // at most 2.5 s, so by 6 s the counter has reached 8.
    Play(R"(sleep 2
            expect DurationText text "Time:\n01:15"
            expect LinesText text "Lines:\n3"
            expect AccuracyText text "Accuracy:\n85.0%"
            expect ExperienceText text "XP: 0"
            sleep 4
            expect ExperienceText text "XP: 8")");
    // The game is launched anew, so the 8 that is expected next has to come from what was stored.
    Start();
    Play(R"(expect ExperienceText text "XP: 8")");
    EXPECT_TRUE(Widget<Image>("StreakIndicator").IsActive());
}

TEST_F(SoloDrawingTests, FireworksBeginAtNineTenths) {
    // The lower value goes first, so that no firework of the other round can still be in the
    // scene. The limit itself, 0.9, must already bring one.
    for (const float accuracy : {0.899f, 0.9f}) {
        ShowResult(1, accuracy);
        // Checked without a frame in between: the firework has to be there as soon as the state is
        // entered.
        EXPECT_EQ(World::Current().Find<Firework>() != nullptr, accuracy == 0.9f);
    }
}

TEST_F(SoloDrawingTests, ADrawingThatCannotBeSavedSaysSoAndStillCounts) {
    // A folder with the name of the temporary file can't be opened for writing as a file, so
    // saving the list fails.
    std::filesystem::create_directories(Files::DataFolder() / "drawing_list.json.tmp");  // in the way
    Open();
    game->loop.StepFor(0.2);
    Draw();
    game->loop.StepFor(1);
    // Exactly one banner: the failure is told once, and the result still follows.
    EXPECT_EQ(banners, std::vector<std::string>{"save_failed"});
    EXPECT_TRUE(IsIn<DrawCompleteState>());
}

TEST_F(SoloDrawingTests, WithoutAResultScreenThePlayerIsBackInTheGroup) {
    struct Screens : UIFactory {
        using UIFactory::UIFactory;
        // Throws in place of building the screen, as if its template were absent.
        DrawCompleteHUD* CreateDrawCompleteHUD() override { throw MissingTemplate("UI/DrawCompleteHUD"); }
    };
    Start([](Container& services) { services.Single<IUIFactory, Screens>(); });
    // The second launch leaves the fixture's group preview behind, so the group is entered again
    // before the result.
    states().Enter<GroupPreviewState>(group());
    ShowResult(1, 1);
    // Waiting for the tile of the drawing shows that the group is really on screen, not merely the
    // current state.
    Play("wait PreviewItem_" + group()->previewItems[0].drawingId);
}

TEST_F(SoloDrawingTests, ADrawingThatIsNotThereLeadsBackToTheGroup) {
    // Finds an entry for whatever drawing is asked for, but one whose path leads to no content.
    // The mode decides which way of loading fails.
    struct Locator : IDrawingContentLocator {
        std::optional<DrawingContentRef> TryResolveSinglePlayerDrawing(const std::string& groupId,
                                                                       const std::string&) override {
            return DrawingContentRef{.GroupId = groupId, .ResourcePath = "Drawings/None", .DeliveryMode = mode};
        }
        DrawingDeliveryMode mode = DrawingDeliveryMode::Resources;
    };
    // The pack isn't on the device and asking for it fails at once, so the on-demand way ends
    // without a download.
    struct Offline : IAssetPackDeliveryService {
        Task<AssetPackAvailabilityStatus> GetStatusAsync(DrawingContentRef, CancelToken) override {
            return FromResult(AssetPackAvailabilityStatus::NotDownloaded);
        }
        Task<bool> EnsureAvailableAsync(DrawingContentRef, CancelToken) override { return FromResult(false); }
    };
    Start([](Container& services) {
        services.Single<IDrawingContentLocator, Locator>();
        services.Single<IAssetPackDeliveryService, Offline>();
    });
    states().Enter<GroupPreviewState>(group());
    for (const auto mode : {DrawingDeliveryMode::Resources, DrawingDeliveryMode::PadOnDemand}) {
        // The cast holds because Start has just registered Locator for this interface.
        static_cast<Locator&>(game->services.Get<IDrawingContentLocator>()).mode = mode;
        Open();
        game->loop.StepFor(1);
        EXPECT_TRUE(IsIn<GroupPreviewState>());
        EXPECT_EQ(World::Current().SceneName(), "GroupPreview");
    }
    // Two failures but one banner: the round with Resources goes back silently, and the failed
    // download reports its group.
    EXPECT_EQ(banners, std::vector<std::string>{"pad_download_failed:PixelArt"});
}

TEST_F(SoloDrawingTests, LeavingGivesTheDrawingUpAtAnyMoment) {
    // The counts spread the leaving over the start of a drawing: 0 leaves before a single frame
    // has run, the small ones hit the steps of loading, and 20 comes later.
    for (const int frames : {0, 1, 2, 3, 4, 6, 20}) {
        SCOPED_TRACE(frames);
        Open();
        for (int i = 0; i < frames; ++i) game->loop.Step();
        // Entered without a group this time, as on the way back from a drawing.
        states().Enter<GroupPreviewState>();
        game->loop.StepFor(1);
        EXPECT_TRUE(IsIn<GroupPreviewState>());
        EXPECT_EQ(World::Current().SceneName(), "GroupPreview");
        // A session found here would mean that loading went on after the player had left.
        EXPECT_EQ(World::Current().Find<GuidedDrawingSession>(), nullptr);
    }
    Open();
    Play("wait NextButton\nstroke 900,500 1000,500\ntap MenuButton\ntap LeaveButton\nsleep 1");
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    // While it is being saved, too.
    Open();
    game->loop.StepFor(0.5);
    Draw();
    // No frame runs between the last tap of Draw and this line, so the completion is cut off
    // early. The drawing must then be neither saved nor counted.
    states().Enter<GroupPreviewState>();
    game->loop.StepFor(2);
    EXPECT_TRUE(IsIn<GroupPreviewState>());
    EXPECT_TRUE(game->services.Get<IDrawingSaveService>().GetSavedDrawings().empty());
    EXPECT_EQ(progress().GetCompletedDrawingsCount(), 0);
}

TEST_F(SoloDrawingTests, OfTwoTapsTheSecondCounts) {
    Open(0);
    // One frame lets the first drawing begin to load; the second tap comes before it is ready.
    game->loop.Step();
    Open(1);
    game->loop.StepFor(0.5);
    EXPECT_TRUE(IsIn<DrawLoopState>());
    EXPECT_NE(World::Current().FindNode(group()->previewItems[1].drawingId), nullptr);
    // A second session would show that the first drawing had been loaded as well.
    EXPECT_EQ(World::Current().FindAll<GuidedDrawingSession>().size(), 1u);
}

TEST_F(SoloDrawingTests, AnAdvertBeforeTheDrawingWaitsForThePlayer) {
    // The very first drawing has no advert, so one is counted as completed beforehand.
    progress().IncrementCompletedDrawings();
    game->loop.SetFocus(false);
    Open();
    game->loop.StepFor(1);
    EXPECT_TRUE(Adverts::shown.empty()) << "nobody is looking";
    game->loop.SetFocus(true);
    game->loop.StepFor(1);
    EXPECT_EQ(Adverts::shown, std::vector{InterstitialSlot::Start});
    EXPECT_TRUE(IsIn<DrawBootstrapState>());
    EXPECT_EQ(Widget<Label>("BlockingOverlayText").GetText(), "Loading…");
    EXPECT_TRUE(Pointer::IsOverUi({900, 500})) << "no stroke begins before all is ready";

    game->loop.SetFocus(false);
    // The advert ends with false while the focus is elsewhere. That doesn't let the drawing begin:
    // the state stays, and a second advert is shown once the player is back.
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

TEST_F(SoloDrawingTests, ADoubleClickOnATileLeavesNoBlot) {
    // The pauses move the second click to different moments of the change from the group to the
    // drawing.
    for (const double pause : {0.05, 0.12, 0.2, 0.3}) {
        states().Enter<GroupPreviewState>(group());
        game->loop.StepFor(1.5);
        const Vec2 tile = Widget<Rectangle>("PreviewItem_" + group()->previewItems[1].drawingId).WorldRect().Center();
        Robot robot(game->loop);
        // A path of a single point is a click without a drag.
        robot.Draw(Robot::Tool::Mouse, {tile});
        robot.Sleep(pause);
        robot.Draw(Robot::Tool::Mouse, {tile});
        robot.Sleep(1.2);
        const Step& step = *World::Current().Find<GuidedDrawingSession>()->StepManager()->CurrentStep();
        EXPECT_EQ(step.Lines.size(), 0u) << pause;
        // The counterpart of the check above: the same click at the same place does leave a line
        // once the drawing is open, so the zero before wasn't due to the place.
        robot.Draw(Robot::Tool::Mouse, {tile});
        EXPECT_EQ(step.Lines.size(), 1u) << pause;
    }
}

TEST_F(SoloDrawingTests, TheResultShowsAllThatWasDrawnWhateverShapeTheWindowGets) {
    Open();
    game->loop.StepFor(0.1);
    // Strokes near the borders of the window, where a result laid out too tightly would cut them
    // off.
    Play("sleep 1.1\nstroke 250,100 1650,100\nstroke 1450,820 1520,930");
    // Gathered before Draw runs, since afterwards there is no current step to ask. Its strokes
    // from 900,500 to 1000,500 lie within the span of these, x from 250 to 1650 and y from 100 to
    // 930.
    Bounds drawn;
    for (const LineData& line : World::Current().Find<GuidedDrawingSession>()->StepManager()->CurrentStep()->Lines) {
        drawn.Add(line.DrawnLine->Bounds());
    }
    Draw();
    // The first shape comes again at the end, so that the way back from a narrow window is tried
    // too.
    for (const std::string size : {"1920x1080", "960x1050", "2400x1080", "1440x1080", "640x1000", "1920x1080"}) {
        Play("resize " + size + "\nsleep 1.2");
        // The opening is in canvas units and the camera answers in pixels. With an opening 1200
        // wide and 0.5 pixels a unit, half of it is 600 × 0.5 = 300 pixels to either side of the
        // middle.
        const Vec2 half = Widget<PictureRoom>("Room").opening / 2 * Canvas::PixelsPerUnit();
        const Rect opening = Rect::Between(Screen::Size() / 2 - half, Screen::Size() / 2 + half);
        // Two opposite corners are enough, as the bounds and the opening both have upright sides.
        for (const Vec3 corner : {drawn.min, drawn.max}) {
            EXPECT_TRUE(opening.Contains(Camera::Main()->WorldToScreen(corner))) << size;
        }
        for (const char* column : {"LeftColumn", "RightColumn"}) {
            EXPECT_FALSE(Widget<Rectangle>(column).WorldRect().Overlaps(opening)) << size;
        }
    }
}

TEST_F(SoloDrawingTests, NoBoxLiesOnThePictureWhileTheRoomCloses) {
    Open();
    game->loop.StepFor(0.1);
    Draw();
    ASSERT_TRUE(game->loop.StepUntil([] { return World::Current().FindNode("LeftColumn"); }));
    const Rectangle& column = Widget<Rectangle>("LeftColumn");
    const auto alpha = [&] { return Group::Above(&column.GetNode()).alpha; };
    // Stops at the first frame in which the column can be seen, the moment when it could most
    // easily lie on the picture. The 2 limits the wait.
    EXPECT_TRUE(game->loop.StepUntil([&] { return alpha() > 0; }, 2));
    for (const TileMap* step : World::Current().FindAll<TileMap>()) {
        // The left border of the step's picture has to be right of the column's right border
        // already.
        EXPECT_GT(Camera::Main()->WorldToScreen(step->WorldBounds().min).x, column.WorldRect().Max().x);
    }
    game->loop.StepFor(0.5);
    EXPECT_EQ(alpha(), 1);
}

TEST_F(SoloDrawingTests, WhatRestsOnAScribbledPageRestsInItsReplay) {
    Play("tap BackButton\ntap GroupView_Neon\ntap PreviewItem_NeonGhost\nwait NextButton\nsleep 1");
    constexpr size_t kScribbles = 30;
    for (size_t i = 0; i < kScribbles; ++i) {
        std::vector<Vec2> zigzag;
        for (int turn = 0; turn < 10; ++turn) {
            // The left turns move 5 pixels further out with each scribble, from 1100 for the first
            // to 955 for the thirtieth, while the right ones stay at 1300. The scribbles thus lie
            // largely on one another.
            zigzag.push_back({turn % 2 ? 1300.0f : 1100.0f - 5 * static_cast<float>(i), 300 + 40.0f * turn});
        }
        Robot(game->loop).Draw(Robot::Tool::Mouse, zigzag, 6000);
    }
    const auto moving = [] { return World::Current().FindAll<MovingInk>().size(); };
    const size_t onThePage = moving();
    // More than 10 but fewer than 30 still move, so some have come to rest. If none or nearly all
    // had, the comparison with the replay would prove little.
    EXPECT_GT(onThePage, 10u);
    EXPECT_LT(onThePage, kScribbles);

    Step* step = World::Current().Find<GuidedDrawingSession>()->StepManager()->CurrentStep();
    const Task<DrawingData> snapshot = Get<IDrawingSnapshotService>().BuildSnapshotAsync({step}, {});
    ASSERT_TRUE(game->loop.StepUntil([&] { return snapshot.IsDone(); }));
    states().Enter<DrawingReplayState>(FullDrawingData{snapshot.Result(), {}});
    ASSERT_TRUE(game->loop.StepUntil([] { return World::Current().Find<DrawingReplay>(); }));
    // Skips to the end of the replay. The count follows without another frame, so the ink must
    // have its final state at once.
    Widget<Button>("SkipButton").Clicked.Raise();
    EXPECT_EQ(moving(), onThePage);
}

TEST_F(SoloDrawingTests, TheBrushListShowsThatItGoesOnAndCutsNoName) {
    Play("tap BackButton\ntap GroupView_Flowers\ntap PreviewItem_Daisy\nwait NextButton");
    for (const std::string& table : Resources::KeysBelow("Localization", ".json")) {
        // Keeps what follows the first slash: "a/b" gives "b". Without a slash npos + 1 wraps to
        // 0, and the whole key is used.
        Get<ILocalizationService>().SetLanguage(table.substr(table.find('/') + 1));
        Play("tap BrushPreviewButton\nsleep 0.3");
        for (Node* row : Widget<ScrollView>("Brushes").Content()->GetNode().Children()) {
            const Node& name = *row->FindBelow("NameText");
            const Label& label = *name.Get<Label>();
            // Compares the width the text would like with the width its box has; a longer name
            // would be cut in that language.
            EXPECT_LE(label.PreferredSize(1000).x, name.Get<Rectangle>()->Size().x) << label.GetText();
        }
        // Choosing a brush ends the round, so that the tap at the start of the next one opens the
        // list anew.
        Play("tap Brush_classic\nsleep 0.3");
    }
    Play("tap BrushPreviewButton\nsleep 0.3");
    const Rect atTheTop = Widget<Rectangle>("Thumb").WorldRect();
    Play("wait Brush_watercolor\nsleep 0.1");
    // The y of the rectangle is its lower edge, so the thumb must have gone down by more than half
    // its own height.
    EXPECT_LT(Widget<Rectangle>("Thumb").WorldRect().Center().y, atTheTop.y);
}

TEST(Result, LeavesOutWhatWasDrawnFarBesideThePaper) {
    const FrameLoop loop;
    const auto lineTo = [](Vec3 end) {
        auto& line = Node::Create("Line").Add<LineRenderer>();
        // The line covers just the last tenth of the way: for an end at 30 it runs from 27 to 30,
        // with no part near the paper that could keep it in the picture.
        line.SetPositions({end * 0.9f, end});
        return DrawnLine::FromEngineLine(&line);
    };
    const auto sizeWith = [&](Vec3 end) {
        return ResultLayout::CameraSizeFor(ResultLayout::PictureOf({lineTo({-6, 3.8f}), lineTo(end)}, 7), 7);
    };
    // The line at 30 is left out and the size stays at the 7 that was passed in. Those at 12 and
    // at -6.5 still belong to the picture and widen the view.
    EXPECT_EQ(sizeWith({30, 0}), 7);
    EXPECT_GT(sizeWith({12, 0}), 12);
    EXPECT_GT(sizeWith({0, -6.5f}), 10);
}

class ResultTests : public SoloDrawingTests {
protected:
    // The result of the third drawing, with the advert that is due then.
    ResultTests() {
        // Two drawings count as completed before, which makes an advert due at the start and at
        // the result.
        for (int i = 0; i < 2; ++i) progress().IncrementCompletedDrawings();
        Open();
        game->loop.StepFor(0.5);
        // Ends the advert at the start. With the player present, false is enough to go on.
        Adverts::closed.TrySetResult(false);
        game->loop.StepFor(0.5);
        // Forgets the advert of the start, so that the tests count those of the result alone.
        Adverts::shown.clear();
        ShowResult(1, 0.5f);
    }
    bool MayTap(const char* button) {
        // Searched below the result's own HUD, as the drawing screen has a MenuButton too. The HUD
        // must exist, for nothing here checks for null.
        return World::Current().FindNode("DrawCompleteHUD")->FindBelow(button)->Get<Button>()->IsInteractable();
    }
};

TEST_F(ResultTests, TheButtonsWaitForTheAdvertAndComeBack) {
    // The advert is due between 1.5 and 1.7 s after the result. The buttons are locked before it
    // appears, not just while it is up.
    game->loop.StepFor(1.5);
    EXPECT_TRUE(Adverts::shown.empty());
    EXPECT_FALSE(MayTap("MenuButton"));
    game->loop.StepFor(0.2);
    EXPECT_EQ(Adverts::shown, std::vector{InterstitialSlot::Complete});
    EXPECT_FALSE(MayTap("MenuButton"));
    // The test doesn't end this advert, so the buttons can come back solely because the wait for
    // it runs out.
    game->loop.StepFor(81);
    EXPECT_TRUE(MayTap("MenuButton")) << "an advert that never ends is given up";
}

TEST_F(ResultTests, AfterASleepTheWaitForTheAdvertStartsOver) {
    game->loop.StepFor(0.5);
    // A single long frame, unlike the many short ones of StepFor. The 0.5 s before it no longer
    // count: 1.5 s later there is still no advert, at 1.8 s there is one.
    game->loop.Step(100);
    game->loop.StepFor(1.5);
    EXPECT_TRUE(Adverts::shown.empty());
    game->loop.StepFor(0.3);
    EXPECT_EQ(Adverts::shown.size(), 1u);
    EXPECT_FALSE(MayTap("MenuButton")) << "it has its whole time again";
}

TEST_F(ResultTests, TheAdvertWaitsUntilThePlayerIsBack) {
    game->loop.StepFor(0.5);
    game->loop.SetFocus(false);
    // Time without focus doesn't count towards the advert, and neither does the half second
    // before: the wait begins again when the focus returns.
    game->loop.StepFor(100);
    EXPECT_TRUE(Adverts::shown.empty());
    game->loop.SetFocus(true);
    game->loop.StepFor(1.5);
    EXPECT_TRUE(Adverts::shown.empty());
    game->loop.StepFor(0.3);
    EXPECT_EQ(Adverts::shown.size(), 1u);
    Adverts::closed.TrySetResult(true);
    game->loop.StepFor(0.1);
    EXPECT_TRUE(MayTap("MenuButton"));
}

TEST_F(ResultTests, ATapOnTheShareButtonsPlaceCountsWhileItHasShrunkAway) {
    // By now the advert is up, so closed belongs to it and can be set.
    game->loop.StepFor(2);
    Adverts::closed.TrySetResult(true);
    const Node& face = *Widget<Button>("ShareButton").GetNode().FindChild("Face");
    ASSERT_TRUE(game->loop.StepUntil([&] { return face.LocalScale().x == 0; }, 5));
    // Clicks at a fixed place on the screen, because the face has scale 0 here and the button has
    // to catch the tap by its own area.
    Play("mouse 1740,214 1740,214");
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 1);
}

TEST_F(ResultTests, OneShareSheetAtATimeAndNoneOverAnAdvert) {
    const auto share = [&] { Widget<Button>("ShareButton").Clicked.Raise(); };
    game->loop.StepFor(2);
    // The advert is still open, so this tap has to be dropped and not kept for later.
    share();
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 0);
    Adverts::closed.TrySetResult(true);
    game->loop.StepFor(0.1);
    // Three taps within a quarter of a second open one sheet. A second later the button works
    // again, which brings the count to 2.
    share();
    share();
    game->loop.StepFor(0.25);  // as quick as a finger is
    share();
    game->loop.StepFor(1);
    EXPECT_EQ(ShareSheet::opened, 1);
    share();
    game->loop.StepFor(1);
    EXPECT_EQ(ShareSheet::opened, 2);
    share();
    // Leaves before the tap has led to a sheet; the share that was begun must be given up with the
    // screen.
    states().Enter<GroupPreviewState>();
    game->loop.StepFor(0.5);
    EXPECT_EQ(ShareSheet::opened, 2) << "the player has gone on";
}

}  // namespace
}  // namespace quenrel

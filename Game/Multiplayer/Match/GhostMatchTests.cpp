// A ghost match from its start to the hand-over to the result, with whatever may come between.
#include <fmt/format.h>

#include "Engine/Base/Time.h"
#include "Engine/Data/Json.h"
#include "Engine/Testing/FullDisk.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/App/UIFactory.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSnapshotService.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawCompleteState.h"
#include "Game/Multiplayer/Match/MultiplayerDrawLoopState.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/Testing/MovingPicture.h"
#include "Game/Testing/RunningGame.h"

namespace quenrel {
namespace {

using namespace testing;

// Adverts that stay until the test closes them.
struct HeldAdverts : IAdService {
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) override {
        shown.push_back(slot);
        return OrCancelled(closed.GetTask(), ct);
    }
    std::vector<InterstitialSlot> shown;
    CompletionSource<bool> closed;
};

// A minute of strokes, one a step.
std::string RecordBy(const std::string& name) {
    RemoteDrawingData record;
    for (int i = 0; i < 20; ++i) {
        const float y = -5 + 0.5f * static_cast<float>(i);
        record.Lines.push_back({.Points = {{2, y, 0}, {3, y, 0}, {4, y, 0}},
                                .LineWidth = 0.2f,
                                .LineColor = kBlack,
                                .StepIndex = i,
                                .DurationMs = 2500,
                                .StartMs = 3000 * i,
                                .EndMs = 3000 * i + 2500});
    }
    record.DrawingDurationSeconds = 60;
    record.PlayerName = name;
    return ToJson(record);
}

class GhostMatchTest : public RunningGame {
protected:
    // The server knows the test's recordings only, unless the test says otherwise before it starts.
    GhostMatchTest() : shipped(std::exchange(server.options.shippedObjects, {})) {}

    void Start(const Adapt& adapt = {}) {
        Launch([&](Container& services) {
            services.Single<IAdService, HeldAdverts>();
            if (adapt) adapt(services);
        });
        Play("wait GroupView_art_battle");
        Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.DedupKey); });
    }
    void Approve(const std::string& drawingId, int part, const std::string& json) {
        const Path folder =
            server.options.data / "objects/Drawings" / drawingId / fmt::format("{}_{}", drawingId, part);
        std::filesystem::create_directories(folder);
        Files::WriteAtomically(folder / "a.json", json);
    }
    void StartWithFoxAndBee() {
        Approve("IceCreamTower", 1, RecordBy("Fox"));
        Approve("IceCreamTower", 2, RecordBy("Bee"));
        Start();
    }

    void Open(const MultiplayerDrawingConfig* drawing, int part) {
        Get<StateMachine>().Enter<MultiplayerDrawBootstrapState>(
            MultiplayerEntryPayload{.drawingConfig = drawing, .localPartIndex = part});
    }
    void Open(const std::string& drawingId, int part = 0) {
        Open(Get<IDrawingDataService>().GetMultiplayerDrawingById(drawingId), part);
    }
    template <class State>
    bool Reaches(double seconds = 10) {
        return game->loop.StepUntil([this] { return IsIn<State>(); }, seconds);
    }
    void Draw(const Hand& hand = {.speed = 4000}) {
        Robot robot(game->loop);
        DrawAllSteps(robot, hand);
    }

    HeldAdverts& Adverts() { return dynamic_cast<HeldAdverts&>(Get<IAdService>()); }
    static GuidedDrawingSession& Session() { return *World::Current().Find<GuidedDrawingSession>(); }
    static std::vector<RemoteDrawingDisplay*> Ghosts() {
        std::vector<RemoteDrawingDisplay*> ghosts = World::Current().FindAll<RemoteDrawingDisplay>();
        std::ranges::sort(ghosts, {}, &RemoteDrawingDisplay::OpponentIndex);
        return ghosts;
    }
    static std::vector<LineMeshRenderer*> StrokesOf(int slot) {
        return Ghosts().at(slot)->GetNode().GetAllBelow<LineMeshRenderer>();
    }
    static std::string NameInRow(int slot) {
        const Node& row = *World::Current().FindNode("Opponent" + std::to_string(slot));
        return row.GetAllBelow<Label>().front()->GetText();
    }
    // All that the server has in a folder of its data.
    std::vector<std::string> FilesIn(const std::string& folder) {
        std::vector<std::string> texts;
        if (!Files::Exists(server.options.data / folder)) return texts;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(server.options.data / folder)) {
            if (entry.is_regular_file()) texts.push_back(Files::Read(entry));
        }
        return texts;
    }

    Path shipped;
    LogCapture log;
    std::vector<std::string> banners;
};

// --- loading ---------------------------------------------------------------------------------------------------------

TEST_F(GhostMatchTest, APartThatFailsLeavesItsSlotToTheNextAndTheNamelessGetNames) {
    Approve("DragonFamily", 0, RecordBy("<b>Fox</b>"));
    Approve("DragonFamily", 1, RecordBy("the player's own part"));
    Approve("DragonFamily", 2, "no record");
    Approve("DragonFamily", 3, RecordBy("Player"));
    Start();
    ASSERT_FALSE(Get<IFirebaseMultiplayerService>().IsFirebaseReady()) << "the match has to wait for it";
    Open("DragonFamily", 1);
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());

    ASSERT_EQ(Ghosts().size(), 2u);
    EXPECT_THAT(Ghosts()[1]->PartPath(), HasSubstr("DragonFamily_3"));
    EXPECT_EQ(Ghosts()[1]->OpponentIndex(), 1);
    EXPECT_EQ(NameInRow(0), "<b>Fox</b>");
    EXPECT_THAT(NameInRow(1), AllOf(Not(IsEmpty()), Not(StartsWith("Player"))));
    Play("expect Opponent2 hidden");
    EXPECT_EQ(log.Count("Error loading part 2 for 'DragonFamily'"), 1);
    EXPECT_THAT(banners, IsEmpty());
}

TEST_F(GhostMatchTest, WithoutAServerTheGhostsAreThoseThatShipAndTheMatchWaitsForItOnce) {
    Start();
    Network().state = NetworkState::Silent;
    Open("DragonFamily");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>(15)) << "5 s for the start, and 10 for the server";
    EXPECT_EQ(Ghosts().size(), 3u);
    EXPECT_THAT(banners, IsEmpty());
}

TEST_F(GhostMatchTest, WithoutAnyRecordingThePlayerIsToldAndDrawsAlone) {
    Start();
    Open("IceCreamTower");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    Play("expect NextButton enabled within 15\nexpect Opponent0 hidden\nexpect ReportButton hidden");
    EXPECT_THAT(banners, ElementsAre("mp:remote_load_failed"));
    Draw();
    Play("expect ExperienceText text \"XP: 15\" within 15");
    EXPECT_TRUE(IsPictureMoving(game->loop));
    EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), 1u);
}

TEST_F(GhostMatchTest, WhatIsNoPartOfADrawingLeadsToTheList) {
    Start();
    const MultiplayerDrawingConfig* drawing = Get<IDrawingDataService>().GetMultiplayerDrawingById("WaterAndFire");
    for (const auto& [config, part] : {std::pair{drawing, -1}, {drawing, 2}, {nullptr, 0}}) {
        Open(config, part);
        EXPECT_TRUE(Reaches<MultiplayerListState>());
        game->loop.StepFor(6);
        EXPECT_THAT(std::exchange(banners, {}), ElementsAre("mp:bad_payload"));
    }
}

TEST_F(GhostMatchTest, WithoutItsScreenAMatchLeadsToTheList) {
    struct Screens : UIFactory {
        using UIFactory::UIFactory;
        MultiplayerDrawHUD* CreateMultiplayerHUD() override { throw MissingTemplate("UI/MultiplayerHUD"); }
    };
    Start([](Container& services) { services.Single<IUIFactory, Screens>(); });
    Open("WaterAndFire");
    Play("wait MultiplayerItem_WaterAndFire");
    EXPECT_THAT(banners, ElementsAre("mp:no_hud"));
}

TEST_F(GhostMatchTest, WithoutThePlayersPartTheGhostsDrawAndTheMenuLeadsAway) {
    const MultiplayerDrawingConfig missing{.drawingId = "Missing"};
    Approve("Missing", 1, RecordBy("Fox"));
    Start();
    Open(&missing, 0);
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    game->loop.StepFor(8);
    EXPECT_THAT(StrokesOf(0), Not(IsEmpty()));
    Play("expect NextButton disabled\ntap MenuButton\ntap LeaveButton\nwait MultiplayerItem_WaterAndFire");
}

TEST_F(GhostMatchTest, FromTheSecondDrawingOnOpponentsAreLoadedAfterAnAdvertOnceThePlayerIsBack) {
    StartWithFoxAndBee();
    Get<IProgressService>().IncrementCompletedDrawings();
    Open("IceCreamTower");
    Play("sleep 8\nfocus lost");
    Adverts().closed.TrySetResult(true);
    game->loop.StepFor(30);
    EXPECT_THAT(Network().asked, Not(Contains(HasSubstr("IceCreamTower"))));
    Play("focus gained");
    EXPECT_TRUE(Reaches<MultiplayerDrawLoopState>());
    EXPECT_EQ(Ghosts().size(), 2u);
    EXPECT_THAT(Adverts().shown, ElementsAre(InterstitialSlot::Start));
}

// --- drawing ---------------------------------------------------------------------------------------------------------

TEST_F(GhostMatchTest, NobodyDrawsBeforeTheCountdownIsOver) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    Play("expect NextButton disabled\nexpect EmojiButton disabled\nstroke 900,500 1000,500");
    ASSERT_FALSE(Session().IsSessionStarted());
    EXPECT_THAT(World::Current().FindAll<LineMeshRenderer>(false), IsEmpty());
    for (const RemoteDrawingDisplay* ghost : Ghosts()) EXPECT_FALSE(ghost->DrawingData());

    ASSERT_TRUE(game->loop.StepUntil([] { return Session().IsSessionStarted(); }));
    for (const RemoteDrawingDisplay* ghost : Ghosts()) EXPECT_TRUE(ghost->DrawingData()) << "in the same frame";
    Play("expect NextButton enabled\nexpect EmojiButton enabled\nsleep 15");
    EXPECT_GT(Widget<Slider>("Opponent1").Value(), 0);
    EXPECT_THAT(Adverts().shown, IsEmpty()) << "the first drawing is free of them";
}

TEST_F(GhostMatchTest, ThreeEmojiAndNoFourthAndTheirWavesTakeNoStroke) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    Robot robot(game->loop);
    for (const std::string emoji : {"EmojiHeart", "EmojiWow", "EmojiFlower"}) {
        Play("tap EmojiButton\ntap " + emoji + "\nexpect EmojiDialog hidden\nsleep 0.3");
        const auto isRising = [](const Image* image) { return image->GetNode().IsActive(); };
        ASSERT_GT(
            std::ranges::count_if(World::Current().Find<EmojiRainSpawner>()->GetNode().GetAllBelow<Image>(), isRising),
            5);
        // Far from the hint they dissolve, but they were drawn.
        const Step& step = *Session().StepManager()->CurrentStep();
        const size_t before = step.Lines.size() + step.DeletedLines.size();
        for (const float x : {400.0f, 700.0f, 1000.0f, 1300.0f}) robot.Draw(Robot::Tool::Finger, {{x, 300}, {x, 450}});
        robot.Sleep(0.1);
        EXPECT_EQ(step.Lines.size() + step.DeletedLines.size(), before + 4);
    }
    Play(R"(expect EmojiRemainingLabel text "0"
            tap NoEmojiLeftButton
            expect NotificationView text "No emojis left for this match"
            expect EmojiDialog hidden)");

    Open("IceCreamTower");
    Play("sleep 1\nexpect EmojiRemainingLabel text \"3\" within 10");
}

TEST_F(GhostMatchTest, AReportedGhostVanishesAndTheServerLearnsItsFile) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    Play("expect NextButton enabled within 15\nsleep 8");
    ASSERT_THAT(StrokesOf(1), Not(IsEmpty()));
    const size_t ofTheOther = StrokesOf(0).size();
    Play("tap ReportButton\nsleep 1\ntap Row[Bee]/ReportButton\nsleep 10");
    EXPECT_THAT(StrokesOf(1), IsEmpty());
    EXPECT_GT(StrokesOf(0).size(), ofTheOther);
    EXPECT_THAT(FilesIn("events"), Contains(AllOf(HasSubstr("drawing_report"),
                                                  HasSubstr("Drawings%2FIceCreamTower%2FIceCreamTower_2%2Fa.json"),
                                                  Not(HasSubstr("IceCreamTower_1")))));
}

TEST_F(GhostMatchTest, AGhostThatIsReportedDuringTheCountdownNeverDraws) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    Play("tap ReportButton\nsleep 0.3\ntap Row[Fox]/ReportButton");
    ASSERT_FALSE(Session().IsSessionStarted());
    game->loop.StepFor(10);
    EXPECT_THAT(StrokesOf(0), IsEmpty());
    EXPECT_THAT(StrokesOf(1), Not(IsEmpty()));
}

// --- the end ---------------------------------------------------------------------------------------------------------

TEST_F(GhostMatchTest, TheUploadedPartOnceApprovedIsDrawnAgainAsItWas) {
    server.options.shippedObjects = shipped;
    Start();
    Adverts().closed.TrySetResult(true);
    Get<IProfileService>().SetDisplayName("Mira");
    Open("WaterAndFire", 0);
    Draw({.speed = 4000, .slips = 1, .taste = 90});
    ASSERT_TRUE(Reaches<MultiplayerDrawCompleteState>());
    game->loop.StepFor(2);
    ASSERT_EQ(FilesIn("objects/player_drawings/WaterAndFire/WaterAndFire_0").size(), 1u);
    const std::string savedId = Get<IDrawingSaveService>().GetSavedDrawings().at(0).Id;
    std::vector<LineDataForSave> drawn = Get<IDrawingSaveService>().LoadDrawing(savedId)->Data.Lines;
    EXPECT_GT(std::erase_if(drawn, [](const LineDataForSave& line) { return line.IsDeleted; }), 0u);

    server.ApproveUploads();
    for (int tries = 0; tries == 0 || NameInRow(0) != "Mira"; ++tries) {
        ASSERT_LT(tries, 100) << "it is never picked";
        Open("WaterAndFire", 1);
        ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    }
    ASSERT_TRUE(game->loop.StepUntil([] { return Ghosts()[0]->IsCompleted(); }, 300));
    std::vector<LineMeshRenderer*> strokes = StrokesOf(0);
    std::ranges::sort(strokes, {}, &LineMeshRenderer::SortingOrder);
    std::ranges::sort(drawn, {}, &LineDataForSave::SortingOrder);
    ASSERT_EQ(strokes.size(), drawn.size());
    for (size_t i = 0; i < drawn.size(); ++i) {
        SCOPED_TRACE(i);
        const Color color = strokes[i]->StartColor(), wanted = drawn[i].LineColor;
        EXPECT_LT(Distance(Vec3(color.r, color.g, color.b), Vec3(wanted.r, wanted.g, wanted.b)), 0.001f);
        EXPECT_LT(Distance(strokes[i]->Positions().front(), drawn[i].Points.front()), 0.1f);
        EXPECT_LT(Distance(strokes[i]->Positions().back(), drawn[i].Points.back()), 0.1f);
    }
}

TEST_F(GhostMatchTest, TheRecordHasThePenAndWholeSecondsWhateverTheWallClockDoes) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    ASSERT_TRUE(game->loop.StepUntil([] { return Session().IsSessionStarted(); }));
    const double start = Time::RealNow();
    WallClock::Pretend(WallClock::UtcNow() + 3600 * kTicksPerSecond);
    Robot robot(game->loop);
    for (Trace(robot); !Session().StepManager()->IsLastStep(); Trace(robot)) Session().TryMoveToNextStep();
    Play("pen 900,500 905,500");
    ASSERT_TRUE(game->loop.StepUntil([&] { return Time::RealNow() - start >= 59.9; }, 60));
    Session().TryMoveToNextStep();
    ASSERT_TRUE(Reaches<MultiplayerDrawCompleteState>());
    game->loop.StepFor(2);
    WallClock::Pretend(0);

    const auto record = FromJson<RemoteDrawingData>(FilesIn("objects/player_drawings").at(0));
    EXPECT_EQ(record.DrawingDurationSeconds, 59);
    EXPECT_EQ(record.TouchType, TouchType::Stylus);
    EXPECT_EQ(record.PlayerName, Get<IProfileService>().Data().DisplayName);
    EXPECT_GT(record.Accuracy, 0.5f);
    EXPECT_TRUE(record.FinalAnimationPlan);
}

TEST_F(GhostMatchTest, ThinLinesStayThinInTheSketchbookAndAreUploadedThicker) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    ASSERT_TRUE(game->loop.StepUntil([] { return Session().IsSessionStarted(); }));
    Session().UpdateLineWidth(0.01f);
    Draw();
    ASSERT_TRUE(Reaches<MultiplayerDrawCompleteState>());
    game->loop.StepFor(2);

    const auto thinnest = [](const DrawingData& drawing) {
        return std::ranges::min(drawing.Lines, {}, &LineDataForSave::LineWidth).LineWidth;
    };
    const std::string savedId = Get<IDrawingSaveService>().GetSavedDrawings().at(0).Id;
    EXPECT_NEAR(thinnest(Get<IDrawingSaveService>().LoadDrawing(savedId)->Data), 0.014f, 0.0002f);
    EXPECT_GT(thinnest(FromJson<RemoteDrawingData>(FilesIn("objects/player_drawings").at(0))), 0.05f);
}

TEST_F(GhostMatchTest, ADrawingThatIsLostOrEmptyLeadsToTheListWithABanner) {
    struct Snapshots : IDrawingSnapshotService {
        Task<DrawingData> BuildSnapshotAsync(std::vector<Step*>, CancelToken) override {
            if (std::exchange(isFirst, false)) throw std::runtime_error("broken");
            co_return DrawingData{};
        }
        bool isFirst = true;
    };
    Approve("WaterAndFire", 1, RecordBy("Fox"));
    Start([](Container& services) { services.Single<IDrawingSnapshotService, Snapshots>(); });
    for (int match = 0; match < 2; ++match) {
        Open("WaterAndFire");
        Draw();
        Play("wait MultiplayerItem_WaterAndFire\nsleep 8");
        EXPECT_THAT(std::exchange(banners, {}), ElementsAre("mp:save_failed"));
    }
    EXPECT_THAT(FilesIn("objects/player_drawings"), IsEmpty());
}

TEST_F(GhostMatchTest, AFullDiskIsToldOfButCostsNeitherResultNorExperience) {
    StartWithFoxAndBee();
    Open("IceCreamTower");
    ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
    {
        const FullDisk disk(5000);
        Draw();
        ASSERT_TRUE(Reaches<MultiplayerDrawCompleteState>());
    }
    Play("expect ResultText visible within 120");
    EXPECT_THAT(banners, Contains("mp:save_failed").Times(1));
    EXPECT_GT(Get<IProgressService>().GetExperience(), 0);
    EXPECT_THAT(Get<IDrawingSaveService>().GetSavedDrawings(), IsEmpty());
}

// --- leaving ---------------------------------------------------------------------------------------------------------

enum class Moment { Advert, Loading, Countdown, Drawing, Result };
void PrintTo(Moment moment, std::ostream* out) {
    *out << std::array{"Advert", "Loading", "Countdown", "Drawing", "Result"}[static_cast<size_t>(moment)];
}

class LeavingAGhostMatchTest : public GhostMatchTest, public WithParamInterface<Moment> {};

TEST_P(LeavingAGhostMatchTest, LeavesNothingBehind) {
    const Moment moment = GetParam();
    StartWithFoxAndBee();
    if (moment == Moment::Advert) Get<IProgressService>().IncrementCompletedDrawings();
    if (moment == Moment::Loading) Network().state = NetworkState::Silent;
    Open("IceCreamTower");
    if (moment <= Moment::Loading) {
        Play("sleep 4.5\nexpect MenuButton disabled\ntap MenuButton");
    } else if (moment == Moment::Result) {
        Draw();
        ASSERT_TRUE(Reaches<MultiplayerDrawCompleteState>());
        ASSERT_FALSE(Ghosts()[0]->IsCompleted());
        Play("sleep 1\ntap MenuButton");
    } else {
        ASSERT_TRUE(Reaches<MultiplayerDrawLoopState>());
        if (moment == Moment::Drawing) Play("tap EmojiButton\ntap EmojiHeart\nsleep 1");  // the ghosts may answer
        Play("tap MenuButton\ntap LeaveButton");
        ASSERT_EQ(World::Current().Find<GuidedDrawingSession>(), nullptr);
    }
    ASSERT_TRUE(Reaches<MultiplayerListState>(1));

    int changesOfScreen = 0;
    Get<StateMachine>().ActiveStateChanged.Subscribe(this,
                                                     [&](IExitableState*, std::type_index) { ++changesOfScreen; });
    Network().state = NetworkState::On;
    Adverts().closed.TrySetResult(true);
    game->loop.StepFor(70);
    Get<StateMachine>().ActiveStateChanged.UnsubscribeAll(this);
    EXPECT_EQ(changesOfScreen, 0);
    EXPECT_THAT(Ghosts(), IsEmpty());
    EXPECT_FALSE(World::Current().Find<MultiplayerDrawHUD>());
    EXPECT_FALSE(World::Current().Find<MultiplayerDrawCompleteHUD>());
    EXPECT_FALSE(World::Current().Find<EmojiRainSpawner>());
    EXPECT_THAT(banners, IsEmpty());
    const size_t finished = moment == Moment::Result;
    EXPECT_EQ(Get<IDrawingSaveService>().GetSavedDrawings().size(), finished);
    EXPECT_EQ(FilesIn("objects/player_drawings").size(), finished);
}

INSTANTIATE_TEST_SUITE_P(ByTheMenu, LeavingAGhostMatchTest,
                         Values(Moment::Advert, Moment::Loading, Moment::Countdown, Moment::Drawing, Moment::Result));

}  // namespace
}  // namespace quenrel

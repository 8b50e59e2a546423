// The end of a live match in the running game, in a real room with others who say what the test tells them to.
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"

#include "Engine/Testing/FullDisk.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Results/MultiplayerDrawCompleteHUD.h"
#include "Game/RealtimeMultiplayer/Networking/Match/RecoveryCaches.h"
#include "Game/Services/Adverts/IAdService.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/SavedDrawings.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct EndlessAdverts : IAdService {
    bool isOneDue = false;
    int shown = 0;
    CompletionSource<bool> closed;
    void Initialize() override {}
    bool IsReady() const override { return true; }
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot) override {
        ++shown;
        return isOneDue ? OrCancelled(closed.GetTask(), ct) : FromResult(false);
    }
};

// There is no picture in these tests: it notes how many strokes it would have seen.
struct Previews : IImageGenerator {
    using Lines = std::vector<std::shared_ptr<DrawnLine>>;
    long strokes = 0;
    void Initialize(IPathProvider*) override {}
    Task<std::shared_ptr<Texture>> GeneratePreviewAsync(Lines lines, bool, CancelToken) override {
        co_await Delay(0.2);
        strokes = std::ranges::count_if(lines, [](const auto& line) { return line->SceneObject() != nullptr; });
        co_return Texture::From(Bitmap(1, 1));
    }
    Task<std::string> GenerateImageForShareAsync(Lines, bool, CancelToken) override { co_return ""; }
};

class LiveResultTests : public RunningGame {
protected:
    LiveResultTests() { Open(); }

    void Open() {
        Launch([](Container& services) {
            services.Single<IAdService, EndlessAdverts>();
            services.Single<IImageGenerator, Previews>();
        });
        game->loop.StepFor(3);
        Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.DedupKey); });
    }

    // The player has finished one stroke; the others, by slot, have one each and are still drawing.
    void Finish(float accuracy, const std::vector<std::string>& names) {
        IRealtimeMultiplayerService& realtime = Get<IRealtimeMultiplayerService>();
        const std::string room = "Room" + std::to_string(++_rooms);
        realtime.LeaveRoom();
        game->loop.StepFor(0.3);
        realtime.SetNetworkingEnabled(true);
        realtime.CreateRoom(room, 4, "1", false, "DragonFamily", true);
        ASSERT_TRUE(game->loop.StepUntil([&] { return realtime.CurrentRoom() != nullptr; }, 15));
        others.clear();
        for (const std::string& name : names) {
            others.push_back(&_players.emplace_back(server, name));
            Join(*others.back());
        }
        RunSafe(Get<ISceneLoader>().LoadAsync(SceneEnum::MultiplayerGame), "The test's scene");
        game->loop.StepFor(0.2);

        RealtimeMultiplayerDrawingResult result;
        result.DrawingId = "DragonFamily";
        result.InitialCameraSize = Camera::Main()->orthographicSize;
        result.mine = {accuracy, 42, 1, realtime.LocalActorNumber()};
        result.lines = {DrawnLine::FromEngineLine(&Node::Create("Line").Add<LineRenderer>())};
        result.LocalDrawingData = DrawingData{.Lines = {SavedLine({0, 0, 0}, {0, 1, 0})}};
        result.Remotes = std::make_unique<RealtimeOpponents>(realtime, Get<RealtimeProgressRecoveryCache>(), [this] {
            RemoteLineVisualizer* display = Get<IDrawingFactory>().CreateRemoteLineVisualizer();
            display->Construct(&Get<IFinalDrawingAnimationPlaybackService>(), &Get<ILineTypeSettingsService>());
            return display;
        });
        for (RoomPlayer* other : others) DrawAStroke(other->service);
        game->loop.StepFor(0.3);
        Get<StateMachine>().Enter<RealtimeMultiplayerDrawCompleteState>(std::move(result));
        game->loop.StepFor(1);
    }
    void Join(RoomPlayer& other) {
        other.service.JoinStartedRoom("Room" + std::to_string(_rooms), "1", other.service.Ticket());
        ASSERT_TRUE(game->loop.StepUntil([&] { return other.service.CurrentRoom() != nullptr; }, 15));
        game->loop.StepFor(0.3);
    }
    static void DrawAStroke(IRealtimeMultiplayerService& other, int order = 1) {
        other.SendBeginLine({1, 0, 0}, 0.14f, kBlack, "Contour", order, 0, LineDrawnType::Contour);
        other.SendAppendLine(std::array{1.5f, 2.0f}, std::array{0.5f, 1.0f});
        other.SendFinalStroke({.lineWidth = 0.14f,
                               .a = 1,
                               .sortingLayer = "Contour",
                               .sortingOrder = order,
                               .xs = {1, 1.5f, 2},
                               .ys = {0, 0.5f, 1},
                               .lineType = 1});
        other.SendEndLine();
    }
    void CloseAndStartAgain() {
        _players.clear();
        Open();
    }
    void Report(size_t slot, float accuracy) {
        others[slot]->service.SendDrawStats({accuracy, 60, 1});
        game->loop.StepFor(1);
    }

    // Of each saved drawing, newest first: the names of its other parts.
    std::vector<std::string> Sketchbook() {
        std::vector<std::string> drawings;
        for (const DrawingMetadata& entry : Get<IDrawingSaveService>().GetSavedDrawings()) {
            const auto [data, metadata] = *Get<IDrawingSaveService>().LoadDrawing(entry.Id);
            std::string& names = drawings.emplace_back("me");
            for (const OpponentDrawingData& part : data.Opponents) names += " " + part.PlayerName;
        }
        return drawings;
    }
    EndlessAdverts& adverts() { return dynamic_cast<EndlessAdverts&>(Get<IAdService>()); }
    long PreviewedStrokes() { return dynamic_cast<Previews&>(Get<IImageGenerator>()).strokes; }

    LogCapture log;
    std::vector<RoomPlayer*> others;
    std::vector<std::string> banners;

private:
    std::deque<RoomPlayer> _players;
    int _rooms = 0;
};

TEST_F(LiveResultTests, CountsAtOnceButJudgesAndSavesAfterTheLastOpponent) {
    Finish(0.9f, {"Mia", "Tom", "<b>Zoe"});
    EXPECT_EQ(Get<IProgressService>().GetExperience(), 6);
    EXPECT_EQ(Get<IProgressService>().GetCompletedDrawingsCount(), 1);
    Report(2, 0.89f);
    Play(R"(expect OpponentStats_2 visible
            expect OpponentStats_0 hidden
            expect NameText text "<b>Zoe")");
    Report(0, 0.2f);
    Play("sleep 3\nexpect ResultText hidden");
    EXPECT_THAT(banners, IsEmpty());

    Report(1, 0.5f);
    Play("expect ResultText text \"Victory\"\nexpect BlockingOverlay hidden\nexpect MenuButton enabled");
    EXPECT_THAT(banners, testing::Contains("rt:save_success"));
    EXPECT_EQ(PreviewedStrokes(), 4);
    const DrawingMetadata saved = Get<IDrawingSaveService>().GetSavedDrawings().at(0);
    EXPECT_THAT(*saved.Title, testing::MatchesRegex("DragonFamily_RT_[0-9]{8}_[0-9]{6}"));
    EXPECT_EQ(Get<IDrawingSaveService>().LoadDrawing(saved.Id)->Data.Opponents.at(2).Accuracy, 0.89f);

    Play("tap MenuButton\nsleep 1");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_THAT(Sketchbook(), ElementsAre("me Mia Tom <b>Zoe"));
}

TEST_F(LiveResultTests, SaysItsWord) {
    const struct {
        float mine, theirs;
        std::string word;
    } matches[] = {{0.8f, 0.8000003f, "Draw"}, {0, 0, "Draw"}, {0.89f, 0.9f, "Defeat"}, {1, 1.005f, "Draw"}};
    for (const auto& match : matches) {
        Finish(match.mine, {"Mia"});
        Report(0, match.theirs);
        Play("expect ResultText text \"" + match.word + "\"\ntap MenuButton\nsleep 1");
    }
}

TEST_F(LiveResultTests, NobodyWaitsForWhoHasLeftButWhoComesBackStillCounts) {
    Finish(0.5f, {"Mia", "Tom"});
    Report(1, 0.4f);
    others[0]->service.LeaveRoom();
    Play("expect ResultText text \"Victory\"\nsleep 5");
    EXPECT_THAT(Sketchbook(), ElementsAre("me Mia Tom"));

    Join(*others[0]);
    Report(0, 0.6f);
    Play("expect ResultText text \"Defeat\"\nexpect OpponentStats_0 visible\nexpect OpponentStats_2 hidden");
    ASSERT_THAT(Sketchbook(), ElementsAre("me Mia Tom"));
    const std::string id = Get<IDrawingSaveService>().GetSavedDrawings()[0].Id;
    EXPECT_EQ(Get<IDrawingSaveService>().LoadDrawing(id)->Data.Opponents[0].Accuracy, 0.6f) << "saved anew";
}

TEST_F(LiveResultTests, AloneItIsSavedAtOnceWithoutAWord) {
    Finish(0.5f, {});
    Play("expect ResultText hidden");
    EXPECT_THAT(Sketchbook(), ElementsAre("me"));
}

TEST_F(LiveResultTests, ABannerThatComesWithTheScreenLeavesTheMenuButtonInSight) {
    Finish(0.5f, {});
    Play("expect NotificationView text \"Drawing saved\"\nsleep 1");
    EXPECT_GT(Widget<Rectangle>("NotificationView").WorldRect().y, Widget<Rectangle>("MenuButton").WorldRect().Max().y);
}

TEST_F(LiveResultTests, HoweverItIsLeftThePictureSoFarIsSavedOnce) {
    const std::function<void()> waysOut[] = {
        [&] { Play("tap MenuButton"); },
        [&] { Get<StateMachine>().Enter<MultiplayerListState>(); },  // as a link does
        [&] { Network().state = NetworkState::Off; },
    };
    for (size_t saved = 0; const auto& leave : waysOut) {
        Finish(0.5f, {"Mia", "Tom"});
        Report(1, 0.4f);
        leave();
        game->loop.StepFor(2);
        EXPECT_TRUE(IsIn<MultiplayerListState>());
        EXPECT_EQ(Sketchbook(), std::vector<std::string>(++saved, "me Mia Tom"));
        EXPECT_EQ(PreviewedStrokes(), 3);
        EXPECT_FALSE(World::Current().FindNode("TempOpponentPreviewRoot"));
    }
}

TEST_F(LiveResultTests, AGameThatIsKilledDuringTheWaitHasThePictureSoFar) {
    Finish(0.5f, {"Mia"});
    CloseAndStartAgain();
    EXPECT_THAT(Sketchbook(), ElementsAre("me Mia"));
}

TEST_F(LiveResultTests, AGameThatEndsDuringTheWaitHasAllThatWasDrawnUntilThen) {
    const std::function<void()> ends[] = {
        [&] { game->loop.whenClosePressed(); },
        [&] { game->loop.whenToldToEnd(); },
        [&] {
            Get<StateMachine>().Enter<MultiplayerListState>();  // as a link does
            game->loop.whenClosePressed();
        },
    };
    for (const auto& end : ends) {
        Finish(0.5f, {"Mia"});
        DrawAStroke(others[0]->service, 2);
        game->loop.StepFor(1);
        end();
        EXPECT_TRUE(game->loop.StepUntil(FrameLoop::IsEnding, 5));
        EXPECT_EQ(PreviewedStrokes(), 3);
        CloseAndStartAgain();
    }
}

TEST_F(LiveResultTests, AFullDiskIsToldAndLeavesTheWayOn) {
    Finish(0.5f, {"Mia"});
    {
        const FullDisk full(100);
        Report(0, 0.4f);
    }
    Play("sleep 8\ntap MenuButton\nsleep 1");
    EXPECT_THAT(banners, testing::AllOf(testing::Contains("rt:save_failed"),
                                        testing::Not(testing::Contains("rt:save_success"))));
    EXPECT_THAT(Sketchbook(), ElementsAre("me Mia")) << "the draft, from when there was room";
    EXPECT_TRUE(IsIn<MultiplayerListState>());
}

TEST_F(LiveResultTests, MenuWaitsForTheSaveAndLeadsThroughOneAdvertThatMayNeverEnd) {
    adverts().isOneDue = true;
    Finish(0.5f, {"Mia"});
    others[0]->service.SendDrawStats({0.4f, 60, 1});
    Play("expect BlockingOverlay visible");
    Widget<MultiplayerDrawCompleteHUD>("MultiplayerCompleteHUD").MenuButtonClick.Raise();
    game->loop.StepFor(2);
    EXPECT_EQ(adverts().shown, 0);

    Play("tap MenuButton\nsleep 79");
    EXPECT_EQ(adverts().shown, 1) << "leaving the room asks for no second one";
    Play("focus lost\nsleep 5");
    EXPECT_TRUE(IsIn<RealtimeMultiplayerDrawCompleteState>()) << "the list waits for the player";
    Play("focus gained\nsleep 0.2");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
}

TEST_F(LiveResultTests, TheMenuButtonShinesOnceThereIsNothingToWaitFor) {
    const auto isShining = [] { return Widget<Card>("MenuButton").paint != kPaper; };
    Finish(0.5f, {"Mia", "Tom"});
    Report(1, 0.4f);
    EXPECT_FALSE(isShining());
    Play("expect MenuButton enabled");
    others[0]->service.LeaveRoom();
    game->loop.StepFor(1);
    EXPECT_TRUE(isShining());
    Join(*others[0]);
    EXPECT_FALSE(isShining());
}

TEST_F(LiveResultTests, FramesOnlyWhatIsThereInTheEnd) {
    const auto place = [] { return Camera::Main()->GetNode().Position().XY(); };
    Finish(0.5f, {"Mia"});
    const float whole = Camera::Main()->orthographicSize;
    const Vec2 before = place();
    others[0]->service.LeaveRoom();  // after a stroke from (1, 0) to (2, 1)
    game->loop.StepFor(1.5);
    EXPECT_LT(Camera::Main()->orthographicSize, whole);
    EXPECT_GT(place().x, before.x + 0.2f);
}

TEST_F(LiveResultTests, ShowsWhatTheOthersHaveYetToDrawBetweenThePanels) {
    Finish(0.5f, {"Mia"});
    const float tailOfTheDragon = Camera::Main()->WorldToScreen({-6.9f, 0, 0}).x - Screen::Size().x / 2;
    EXPECT_LT(-tailOfTheDragon / Canvas::PixelsPerUnit(), Widget<PictureRoom>("Room").opening.x / 2);
}

}  // namespace
}  // namespace quenrel

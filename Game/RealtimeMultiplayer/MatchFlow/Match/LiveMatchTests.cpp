// A live match from its start to the hand-over to the results. The game is Mia's; Tom and Zoe are only services.
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/MatchSeat.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerBootstrapState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopState.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

class LiveMatch : public RunningGame {
protected:
    static constexpr const char *kRoom = "Tigers", *kPassword = "4711";

    LiveMatch() {
        Launch();
        Play("wait GroupView_art_battle");
        Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.DedupKey); });
        tom.emplace(server, "Tom");
        zoe.emplace(server, "Zoe");
        Mia().SetNetworkingEnabled(true);
        Mia().Initialize("Mia");
        drawing = Get<IDrawingDataService>().GetMultiplayerDrawingById("IceCreamTower");
        tom->service.CreateRoom(kRoom, 4, kPassword, false, drawing->drawingId, true);
        AwaitRoom(tom->service);
        for (IRealtimeMultiplayerService* guest : {&Mia(), static_cast<IRealtimeMultiplayerService*>(&zoe->service)}) {
            guest->JoinRoom(kRoom, kPassword);
            AwaitRoom(*guest);
        }
        tom->service.SetRoomGo(true);
        Settle();
    }

    IRealtimeMultiplayerService& Mia() { return Get<IRealtimeMultiplayerService>(); }
    void Settle() { game->loop.StepFor(0.5); }
    void AwaitRoom(IRealtimeMultiplayerService& player) {
        ASSERT_TRUE(game->loop.StepUntil([&] { return player.CurrentRoom() != nullptr; }, 15));
    }
    template <class State>
    bool Reaches(double seconds = 10) {
        return game->loop.StepUntil([this] { return IsIn<State>(); }, seconds);
    }
    RealtimeMultiplayerPayload Match(int part = 0) const {
        return {kRoom, 4, kPassword, drawing, RoomJoinMode::Join, {.drawingConfig = drawing, .localPartIndex = part}};
    }
    void Open() {
        Get<StateMachine>().Enter<RealtimeMultiplayerBootstrapState>(Match());
        ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawLoopState>());
    }
    void AwaitBegin() { Play("expect BackButton enabled within 10"); }
    void Begin() { Open(), AwaitBegin(); }

    void TraceStep() {
        Robot robot(game->loop);
        Trace(robot, {.speed = 4000});
    }
    void Next() { Session().TryMoveToNextStep(), Settle(); }
    void BreakAndReconnect(const std::function<void()>& meanwhile = [] {}) {
        Network().state = NetworkState::Off;
        ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
        meanwhile();
        Network().state = NetworkState::On;
        Play("sleep 1\ntap StartButton");
        ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawLoopState>(15));
        AwaitBegin();
        Settle();
    }
    void ComeBack(RoomPlayer& player) {
        player.network.state = NetworkState::On;
        player.service.JoinStartedRoom(kRoom, kPassword);
        AwaitRoom(player.service);
        Settle();
    }

    // As a drawer would tell it.
    static void Draw(RoomPlayer& player, int number) {
        const FinalStrokeData s = NumberedStroke(number);
        const int actor = player.service.LocalActorNumber();
        player.service.SendBeginLine({s.xs[0], s.ys[0], 0}, s.lineWidth, {s.r, s.g, s.b, s.a}, actor, s.sortingLayer,
                                     s.sortingOrder, s.stepIndex, static_cast<LineDrawnType>(s.lineType));
        player.service.SendAppendLine(std::span(s.xs).subspan(1), std::span(s.ys).subspan(1));
        player.service.SendFinalStroke(s);
        player.service.SendEndLine(actor);
    }

    static GuidedDrawingSession& Session() { return *World::Current().Find<GuidedDrawingSession>(); }
    static size_t OwnStrokes() {
        size_t count = Session().StepManager()->CurrentStep()->Lines.size();
        for (const Step* step : Session().StepManager()->GetCompletedSteps()) count += step->Lines.size();
        return count;
    }
    static std::vector<size_t> StrokesShown() {  // of each display
        std::vector<size_t> counts;
        for (auto* display : World::Current().FindAll<RemoteLineVisualizer>()) {
            counts.push_back(display->BuildDrawingDataSnapshot("", 0, 0, 0).Lines.size());
        }
        return counts;
    }
    static size_t StrokesStored(const RoomPlayer& player) {
        return player.service.BuildDrawingSnapshot().strokes.size();
    }
    static float ProgressInRow(int slot) {
        return Widget<OpponentProgressWidget>("Opponent" + std::to_string(slot)).progressBar->Value();
    }

    LogCapture log;
    std::optional<RoomPlayer> tom, zoe;
    const MultiplayerDrawingConfig* drawing = nullptr;
    std::vector<std::string> banners;
};

// --- the start -------------------------------------------------------------------------------------------------------

TEST_F(LiveMatch, ThePartIsTheKeptOneThenTheLobbysThenThePlaceInTheRoom) {
    const auto kept = [](int ofEntry, int ofSession) {
        return RealtimeLobbyRecoverySession{.EntryPayload = MultiplayerEntryPayload{.localPartIndex = ofEntry},
                                            .LocalPartIndex = ofSession};
    };
    EXPECT_EQ(ResolvePartIndex(Match(0), kept(2, 1), Mia()), 2);
    EXPECT_EQ(ResolvePartIndex(Match(0), kept(-1, 2), Mia()), 2);
    EXPECT_EQ(ResolvePartIndex(Match(0), kept(3, 2), Mia()), 0);
    EXPECT_EQ(ResolvePartIndex(Match(3), std::nullopt, Mia()), 1);
    EXPECT_EQ(ResolvePartIndex({}, std::nullopt, Mia()), std::nullopt);
}

TEST_F(LiveMatch, APartThatCannotBeLoadedLeadsToTheListAndOutOfTheRoom) {
    MultiplayerDrawingConfig missing = *drawing;
    missing.drawingId = "Missing";
    drawing = &missing;
    Get<StateMachine>().Enter<RealtimeMultiplayerBootstrapState>(Match());
    ASSERT_TRUE(Reaches<MultiplayerListState>());
    Settle();
    EXPECT_THAT(banners, ElementsAre("rt:no_session"));
    EXPECT_EQ(tom->service.CurrentRoom()->PlayerCount(), 2);
}

TEST_F(LiveMatch, ARoomThatIsLostBeforeTheSceneIsThereLeadsToTheList) {
    Network().state = NetworkState::Off;
    ASSERT_TRUE(game->loop.StepUntil([&] { return !Mia().CurrentRoom(); }, 15));
    Get<StateMachine>().Enter<RealtimeMultiplayerBootstrapState>(Match());
    ASSERT_TRUE(Reaches<MultiplayerListState>());
    Settle();
    EXPECT_THAT(banners, Contains("rt:no_room"));
}

TEST_F(LiveMatch, WhoStartsLateSeesEveryEarlyStrokeOnceAndNothingOfAnEarlierMatch) {
    Get<RealtimeProgressRecoveryCache>().Store(1, "uid:Tom", 0.8f);
    Draw(*tom, 1);
    Settle();
    Open();
    Draw(*tom, 2);
    AwaitBegin();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(2, 0));
    EXPECT_EQ(ProgressInRow(0), 0);
}

// --- the others ------------------------------------------------------------------------------------------------------

TEST_F(LiveMatch, NamesakesWhoComeBackGetTheirOwnRowsAndStrokes) {
    for (RoomPlayer* player : {&*tom, &*zoe}) player->service.Initialize("Sam");
    Settle();
    Begin();
    Draw(*tom, 1), Draw(*zoe, 2), Draw(*zoe, 3), Draw(*zoe, 4);
    zoe->service.SendProgress(0.6f);
    Settle();
    tom->network.state = zoe->network.state = NetworkState::Off;
    game->loop.StepFor(8);
    EXPECT_THAT(banners, UnorderedElementsAre("net:left:1", "net:left:3"));

    ComeBack(*zoe);
    EXPECT_FLOAT_EQ(ProgressInRow(1), 0.6f);
    zoe->service.SendRemoveLine(zoe->service.LocalActorNumber());
    Settle();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, 2));
}

TEST_F(LiveMatch, WhoIsBackBeforeTheRoomMissedThemGetsNoSecondRow) {
    Begin();
    zoe->network.state = NetworkState::Silent;
    RoomPlayer again(server, "Zoe");
    ComeBack(again);
    Draw(again, 1);
    game->loop.StepFor(30);
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    EXPECT_THAT(banners, IsEmpty());
}

TEST_F(LiveMatch, AReportedPlayerStaysUnseenAlsoUnderANewNumber) {
    Begin();
    Draw(*tom, 1), Draw(*zoe, 2);
    Play("tap ReportButton\nsleep 0.6\ntap Row[Tom]/ReportButton\nexpect ReportDialog hidden");
    tom->network.state = NetworkState::Off;
    game->loop.StepFor(2);
    ComeBack(*tom);
    Draw(*tom, 3);
    tom->service.SendProgress(0.5f);
    tom->service.SendEmoji(1);
    Settle();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    EXPECT_EQ(ProgressInRow(0), 0);
    Play("expect EmojiPrefab hidden within 0");
    zoe->service.SendEmoji(1);
    Play("expect EmojiPrefab visible");
}

// --- a broken connection ---------------------------------------------------------------------------------------------

TEST_F(LiveMatch, AfterEveryBreakStepStrokesAndAccuracyAreBack) {
    Begin();
    Draw(*tom, 1);
    for (int step = 1; step <= 2; ++step) {
        TraceStep(), Next();
        const size_t drawn = OwnStrokes();
        game->loop.StepFor(step == 1 ? 0 : RealtimeLobbyRecoveryCache::MaxAgeSeconds + 1);
        BreakAndReconnect([&] { Draw(*zoe, step + 1); });
        EXPECT_EQ(Session().StepManager()->CurrentStepIndex(), step);
        EXPECT_EQ(OwnStrokes(), drawn);
        EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, step));
        EXPECT_EQ(StrokesStored(*tom), drawn + 1 + step);
    }
    Robot robot(game->loop);
    DrawAllSteps(robot, {.speed = 4000});
    ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawCompleteState>());
    Settle();
    ASSERT_THAT(tom->service.GetAllStats(), SizeIs(1));
    EXPECT_GT(tom->service.GetAllStats().begin()->second.accuracy, 0.9f);
    EXPECT_FALSE(Get<RealtimeLobbyRecoveryCache>().HasSession());
}

TEST_F(LiveMatch, WhatWasDrawnOrUndoneIntoADeadLineReachesTheRoomAfterwards) {
    Begin();
    Play("stroke 800,500 900,560 1000,500\nstroke 800,400 900,460 1000,400\nsleep 0.5");
    Network().state = NetworkState::Silent;
    Play("tap BackButton\nstroke 800,600 900,660 1000,600\nstroke 800,700 900,760 1000,700");
    const std::vector<RealtimeFinalStrokeSnapshotItemDto> drawn = Mia().BuildDrawingSnapshot().strokes;
    ASSERT_EQ(drawn.size(), 3u);
    BreakAndReconnect();
    EXPECT_EQ(OwnStrokes(), 3u);
    const auto stored = tom->service.BuildDrawingSnapshot().strokes;
    ASSERT_EQ(stored.size(), 3u);
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(stored[i].stroke.ys[0], drawn[i].stroke.ys[0], 0.01f);
}

TEST_F(LiveMatch, ALateSnapshotDoesNotBringBackWhatWasUndoneIntoADeadLine) {
    Begin();
    Play("stroke 800,500 900,560 1000,500\nstroke 800,400 900,460 1000,400\nsleep 0.5");
    Network().state = NetworkState::Silent;
    Play("tap BackButton\nstroke 800,600 900,660 1000,600");
    BreakAndReconnect([&] { tom->network.state = NetworkState::Silent; });  // the master doesn't answer
    tom->network.state = NetworkState::Off;
    game->loop.StepFor(20);
    EXPECT_EQ(StrokesStored(*zoe), 2u);
    BreakAndReconnect();
    EXPECT_EQ(OwnStrokes(), 2u);
}

TEST_F(LiveMatch, WhoIsBackBeforeTheRoomMissedThemCanUndoWhatTheyDrewBefore) {
    Begin();
    RoomPlayer before(server, "Mia");  // her old connection, which hangs on
    before.identity.id = Mia().GetLocalRealtimePlayerId();
    BreakAndReconnect([&] {
        Get<RealtimeProgressRecoveryCache>().OwnStrokes.reset();
        ComeBack(before);
        FinalStrokeData stroke = NumberedStroke(1);
        stroke.stepIndex = 0;
        before.service.SendFinalStroke(stroke);
        Settle();
        before.network.state = NetworkState::Silent;
        game->loop.StepFor(4);
    });
    ASSERT_EQ(OwnStrokes(), 1u);
    Play("tap BackButton\nsleep 0.5");
    EXPECT_EQ(StrokesStored(*tom), 0u);
}

TEST_F(LiveMatch, TheStrokeUnderTheFingerComesBackToo) {
    Begin();
    tom->service.OnAppendLineReceived.Subscribe(this,
                                                [this](const AppendLineData&) { Network().state = NetworkState::Off; });
    Play("stroke 500,300 1400,700 500,700 1400,300");
    tom->service.OnAppendLineReceived.UnsubscribeAll(this);
    BreakAndReconnect();
    EXPECT_EQ(OwnStrokes(), 1u);
    EXPECT_EQ(StrokesStored(*tom), 1u);
}

TEST_F(LiveMatch, TheLastInTheRoomLosesNothingEither) {
    Begin();
    TraceStep();
    const size_t drawn = OwnStrokes();
    Draw(*tom, 1), Draw(*tom, 2);
    tom->service.SendDrawStats({.accuracy = 0.5f});
    Settle();
    tom->service.LeaveRoom(), zoe->service.LeaveRoom();
    Settle();
    for (int breaks = 0; breaks < 2; ++breaks) {
        BreakAndReconnect();
        EXPECT_EQ(OwnStrokes(), drawn);
        EXPECT_THAT(StrokesShown(), ElementsAre(2));
        EXPECT_EQ(ProgressInRow(0), 1);
    }
}

TEST_F(LiveMatch, ALateSnapshotBringsTheOldStrokesOnceAndKeepsTheNew) {
    Begin();
    Play("stroke 800,500 900,560 1000,500\nsleep 0.5");
    Draw(*zoe, 1);
    BreakAndReconnect([&] {
        Get<RealtimeProgressRecoveryCache>().OwnStrokes.reset();
        tom->network.state = NetworkState::Silent;  // the master doesn't answer
    });
    Play("stroke 800,400 900,460 1000,400");
    EXPECT_EQ(OwnStrokes(), 1u);
    tom->network.state = NetworkState::Off;
    game->loop.StepFor(20);
    EXPECT_EQ(OwnStrokes(), 2u);
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
}

TEST_F(LiveMatch, ThePartOfSomebodyWhoWentMeanwhileIsStillInThePicture) {
    Begin();
    Draw(*zoe, 1);
    BreakAndReconnect([&] { zoe->service.LeaveRoom(); });
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    EXPECT_EQ(Widget<OpponentProgressWidget>("Opponent1").nameLabel->GetText(), "Zoe");
}

// --- the end ---------------------------------------------------------------------------------------------------------

TEST_F(LiveMatch, NobodyDrawsOnTheResults) {
    Begin();
    Robot robot(game->loop);
    DrawAllSteps(robot, {.speed = 4000});
    ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawCompleteState>());
    game->loop.StepFor(2);
    const size_t drawn = StrokesStored(*tom);
    Play("stroke 800,500 900,560 1000,500\nsleep 0.5");
    EXPECT_EQ(StrokesStored(*tom), drawn);
}

TEST_F(LiveMatch, LeavingIsNoBreak) {
    Begin();
    Play("tap MenuButton\ntap LeaveButton\nsleep 2");
    EXPECT_TRUE(IsIn<MultiplayerListState>());
    EXPECT_THAT(banners, IsEmpty());
    EXPECT_EQ(tom->service.CurrentRoom()->PlayerCount(), 2);
}

TEST_F(LiveMatch, NobodyWaitsForWhoFollowsAFriendsLink) {
    Begin();
    Play("link quenrel://join/?friendCode=JQ-AB12CD\nsleep 2");
    EXPECT_EQ(tom->service.CurrentRoom()->PlayerCount(), 2);
    EXPECT_THAT(banners, Not(Contains("net:disconnected")));
}

}  // namespace
}  // namespace quenrel

// A live match from its start to the hand-over to the results.
#include "Game/DrawingLibrary/Replay/ReplayTuning.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/PartAndWayBack.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Testing/LiveMatch.h"

namespace quenrel {
namespace {

using namespace testing;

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
    zoe->service.SendRemoveLine();
    Settle();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, 2));
}

TEST_F(LiveMatch, WhoIsBackBeforeTheRoomMissedThemGetsNoSecondRow) {
    Begin();
    zoe->network.StrandLines();
    zoe->service.Disconnect();
    Settle();
    ComeBack(*zoe);
    game->loop.StepFor(11);  // as long as her game waits
    Draw(*zoe, 1);
    game->loop.StepFor(20);
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    EXPECT_THAT(banners, IsEmpty());
}

// As schools do, who copy all machines from one on which the game was started once.
TEST_F(LiveMatch, ThreeLaptopsOfOneAccountAreThreePlayers) {
    for (RoomPlayer* player : {&*tom, &*zoe}) {
        player->identity.id = Mia().GetLocalRealtimePlayerId();
        player->service.Initialize("Mia");
    }
    Begin();
    Draw(*tom, 1), Draw(*zoe, 2), Draw(*zoe, 3);
    tom->service.SendProgress(0.2f), zoe->service.SendProgress(0.6f);
    TraceStep();
    const size_t drawn = OwnStrokes();
    BreakAndReconnect([&] { LoseAndComeBack(*zoe); });
    EXPECT_EQ(OwnStrokes(), drawn);
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, 2));
    EXPECT_FLOAT_EQ(ProgressInRow(0), 0.2f);
    EXPECT_FLOAT_EQ(ProgressInRow(1), 0.6f);
    EXPECT_EQ(StrokesStored(*tom), drawn + 3);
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

TEST_F(LiveMatch, WhoseSeatAReportedGuestHadIsSeenAgain) {
    Begin();
    Draw(*zoe, 1);
    RoomPlayer eve(server, "Eve"), ivy(server, "Ivy");
    ComeBack(eve);  // the fourth
    zoe->network.state = NetworkState::Off;
    game->loop.StepFor(1);
    ComeBack(ivy);
    Draw(ivy, 2), Draw(ivy, 3);
    Play("tap ReportButton\nsleep 0.6\ntap Row[Ivy]/ReportButton\nexpect ReportDialog hidden");
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 0, 0));
    ComeBack(*zoe);
    Draw(*zoe, 4);
    Settle();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 0, 2));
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
    const std::vector<FinalStrokeData> drawn = Mia().BuildDrawingSnapshot().strokes;
    ASSERT_EQ(drawn.size(), 3u);
    BreakAndReconnect();
    EXPECT_EQ(OwnStrokes(), 3u);
    const auto stored = tom->service.BuildDrawingSnapshot().strokes;
    ASSERT_EQ(stored.size(), 3u);
    for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(stored[i].ys[0], drawn[i].ys[0], 0.01f);
}

TEST_F(LiveMatch, WhoPretendsToBeAPlayerIsSomebodyElse) {
    Begin();
    TraceStep();
    const size_t drawn = OwnStrokes();
    RoomPlayer impostor(server, "Mia");
    BreakAndReconnect([&] {
        impostor.identity.id = Mia().GetLocalRealtimePlayerId();
        ComeBack(impostor);
        for (const int number : {7, 8}) impostor.service.SendFinalStroke(NumberedStroke(number));
        Settle();
    });
    EXPECT_EQ(OwnStrokes(), drawn);
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 0, 2));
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

TEST_F(LiveMatch, WhoseAnswerComesLateIsSeenAllTheSame) {
    Begin();
    Draw(*zoe, 1);
    Settle();
    BreakAndReconnect([&] {
        Draw(*zoe, 2);
        Settle();
        zoe->network.state = NetworkState::Silent;
    });
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    zoe->network.state = NetworkState::On;
    Settle();
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 2));
}

TEST_F(LiveMatch, ThePartOfSomebodyWhoWentMeanwhileIsStillInThePicture) {
    Begin();
    Draw(*zoe, 1);
    BreakAndReconnect([&] { zoe->service.LeaveRoom(); });
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(0, 1));
    EXPECT_EQ(Widget<OpponentProgressWidget>("Opponent1").nameLabel->GetText(), "Zoe");
}

TEST_F(LiveMatch, WhatWasSeenStaysUnlessSomebodyInTheRoomKnowsBetter) {
    Begin();
    Draw(*tom, 1), Draw(*tom, 2), Draw(*zoe, 3);
    Settle();
    BreakAndReconnect([&] {
        tom->service.SendRemoveLine();
        Settle();
        tom->service.LeaveRoom();
    });
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, 1));
    BreakAndReconnect([&] {
        zoe->service.SendRemoveLine();
        Settle();
        zoe->service.LeaveRoom();
        Settle();
    });
    EXPECT_THAT(StrokesShown(), UnorderedElementsAre(1, 1));
    EXPECT_EQ(Widget<OpponentProgressWidget>("Opponent0").nameLabel->GetText(), "Tom");
}

TEST_F(LiveMatch, WhoFinishedMeanwhileComesAliveToo) {
    Begin();
    BreakAndReconnect([&] {
        const FinalDrawingAnimationPlan plan{.Parts = {{.PartName = "Paw"}}};
        Draw(*zoe, 1);
        zoe->service.SendFinalAnimationPlan(&plan);
        zoe->service.SendDrawStats({.accuracy = 0.5f});
        Settle();
        zoe->service.LeaveRoom();
    });
    std::vector<std::string> alive;
    for (auto* display : World::Current().FindAll<RemoteLineVisualizer>()) {
        const auto plan = display->BuildDrawingDataSnapshot("", 0, 0, 0).FinalAnimationPlan;
        if (plan) alive.push_back(plan->Parts.at(0).PartName);
    }
    EXPECT_THAT(alive, ElementsAre("Paw"));
}

// By a player who gives up returning, and in a room that is gone with its server.
TEST_F(LiveMatch, AnUnfinishedPartIsSavedOnceWhenThereIsNoWayBack) {
    const auto saved = [this] { return Get<IDrawingSaveService>().GetSavedDrawings().size(); };
    Begin();
    Draw(*tom, 1);
    TraceStep();
    BreakAndReconnect();
    game->loop.StepFor(3);
    EXPECT_EQ(saved(), 0u);

    server.Stop();
    ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
    game->loop.StepFor(3);
    EXPECT_EQ(saved(), 0u);
    server.Start();
    Play("tap StartButton\nsleep 5");
    EXPECT_EQ(saved(), 1u);
    Play("tap LeaveButton\nsleep 3");
    EXPECT_EQ(saved(), 1u);
    EXPECT_THAT(banners, Contains("rt:save_success").Times(1));
}

TEST_F(LiveMatch, AnUnfinishedPartIsSavedWithTheOthersWhenItsPlayerGivesUpReturning) {
    Begin();
    Draw(*tom, 1);
    TraceStep();
    Network().state = NetworkState::Off;
    ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
    Play("tap LeaveButton");
    game->loop.whenClosePressed();  // at once
    ASSERT_TRUE(game->loop.StepUntil(FrameLoop::IsEnding, 5));
    const auto saved = Get<IDrawingSaveService>().GetSavedDrawings();
    ASSERT_THAT(saved, SizeIs(1));
    const DrawingData picture = Get<IDrawingSaveService>().LoadDrawing(saved[0].Id)->Data;
    EXPECT_THAT(picture.Lines, Not(IsEmpty()));
    EXPECT_THAT(picture.Opponents, ElementsAre(Field(&OpponentDrawingData::PlayerName, "Tom")));
}

// It rounds lines off, and has little more of a friend's shading than the turns.
TEST_F(LiveMatch, AShadingIsNoWiderInTheSketchbook) {
    DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
    Begin();
    TraceStep();
    FinalStrokeData shading = NumberedStroke(1, 0);
    for (int row = 0; row < 90; ++row) {
        for (const float x : {0.98f, 1.0f}) {
            shading.xs.push_back(row % 2 == 0 ? x : 1 - x);
            shading.ys.push_back(0.02f * static_cast<float>(row));
        }
    }
    tom->service.SendFinalStroke(shading);
    Settle();
    Network().state = NetworkState::Off;
    ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
    game->loop.whenToldToEnd();
    ASSERT_TRUE(game->loop.StepUntil(FrameLoop::IsEnding, 5));
    auto& sketchbook = Get<IDrawingSaveService>();
    const DrawingData picture = sketchbook.LoadDrawing(sketchbook.GetSavedDrawings().at(0).Id)->Data;
    for (const Vec3 point : ReplayTuning::GetSmoothedPoints(picture.Opponents.at(0).Lines.at(0))) {
        ASSERT_LT(std::abs(point.x - 0.5f), 0.53f);
    }
}

// In the lobby, from where the player could still have returned.
TEST_F(LiveMatch, AnUnfinishedPartIsSavedWhenTheGameIsToldToEnd) {
    Begin();
    TraceStep();
    Network().state = NetworkState::Off;
    ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
    game->loop.whenToldToEnd();
    ASSERT_TRUE(game->loop.StepUntil(FrameLoop::IsEnding, 5));
    Launch();
    Play("wait Saved\ntap Saved\nwait SavedDrawing_0");
}

// It takes many frames.
TEST_F(LiveMatch, AFullPageIsSavedWhenTheGameIsToldToEndOnASlowMachine) {
    Begin();
    TraceStep();
    for (int stroke = 1; stroke <= 600; ++stroke) {
        Draw(*tom, stroke);
        if (stroke % 20 == 0) Settle();
    }
    Network().state = NetworkState::Off;
    ASSERT_TRUE(Reaches<RealtimeMultiplayerLobbyState>(30));
    game->loop.whenToldToEnd();
    for (int frame = 0; frame < 100 && !FrameLoop::IsEnding(); ++frame) game->loop.Step(0.25);
    EXPECT_TRUE(FrameLoop::IsEnding());
    EXPECT_THAT(Get<IDrawingSaveService>().GetSavedDrawings(), SizeIs(1));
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

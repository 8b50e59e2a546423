// For tests of a live match in the running game, which is Mia's. Tom and Zoe are only services: Tom made the room and
// is actor 1, Mia is 2 and Zoe 3.
#pragma once

#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerBootstrapState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopState.h"
#include "Game/Robot/Tracing/Tracer.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {

// The constructor leaves all three in the room with the match let go, but Mia's game still outside
// the drawing. Open or Begin takes it there.
class LiveMatch : public RunningGame {
protected:
    static constexpr const char *kRoom = "Tigers", *kPassword = "4711";

    LiveMatch() {
        Launch();
        Play("wait GroupView_art_battle");
        // Subscribed once the first screen is up, so `banners` holds nothing from the start of the
        // game.
        Get<IAppNotificationService>().OnShowRequested.Subscribe(
            this, [this](const AppNotification& banner) { banners.push_back(banner.DedupKey); });
        tom.emplace(server, "Tom");
        zoe.emplace(server, "Zoe");
        Mia().SetNetworkingEnabled(true);
        Mia().Initialize("Mia");
        drawing = Get<IDrawingDataService>().GetMultiplayerDrawingById("IceCreamTower");
        tom->service.CreateRoom(kRoom, 4, kPassword, false, drawing->drawingId, true);
        AwaitRoom(tom->service);
        // One after the other, each awaited: the actor numbers follow the order of joining, and
        // tests count on Mia being 2 and Zoe 3.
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
        // A failed ASSERT leaves only this function. The caller goes on without a room, so later
        // failures may stem from here.
        ASSERT_TRUE(game->loop.StepUntil([&] { return player.CurrentRoom() != nullptr; }, 15));
    }
    template <class State>
    bool Reaches(double seconds = 10) {
        return game->loop.StepUntil([this] { return IsIn<State>(); }, seconds);
    }
    RealtimeMultiplayerPayload Match(int part = 0) const {
        // The 4 and the drawing repeat what Tom gave to CreateRoom; change them together.
        return {kRoom, 4, kPassword, drawing, RoomJoinMode::Join, {.drawingConfig = drawing, .localPartIndex = part}};
    }
    void Open() {
        // Enters the match directly, without a tap in the lobby.
        Get<StateMachine>().Enter<RealtimeMultiplayerBootstrapState>(Match());
        ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawLoopState>());
    }
    void AwaitBegin() { Play("expect BackButton enabled within 10"); }
    // The draw loop is reached before the player may act; the enabled BackButton is what the test
    // waits for.
    void Begin() { Open(), AwaitBegin(); }

    void TraceStep() {
        Robot robot(game->loop);
        Trace(robot, {.speed = 4000});
    }
    // Whether the step could be left is not told: if not, the session stays where it was and the
    // test has to notice.
    void Next() { Session().TryMoveToNextStep(), Settle(); }
    // `meanwhile` runs after Mia's game has fallen back to the lobby and before her network
    // returns, so it can do what she must miss.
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
        // The ticket is the one that the player's own service holds from the earlier stay.
        player.service.JoinStartedRoom(kRoom, kPassword, player.service.Ticket());
        AwaitRoom(player.service);
        Settle();
    }

    void LoseAndComeBack(RoomPlayer& player) {
        player.network.state = NetworkState::Off;
        // Without this no frame would pass between off and on, and nobody could notice the loss.
        game->loop.StepFor(1);
        ComeBack(player);
    }

    // As a drawer would tell it.
    static void Draw(RoomPlayer& player, int number) {
        // The first point goes with the beginning and the rest is appended: of 10 points, 1 and
        // then 9. The finished record follows before the line is ended, and the same number gives
        // the same stroke again.
        const FinalStrokeData s = NumberedStroke(number);
        player.service.SendBeginLine({s.xs[0], s.ys[0], 0}, s.lineWidth, {s.r, s.g, s.b, s.a}, s.sortingLayer,
                                     s.sortingOrder, s.stepIndex, static_cast<LineDrawnType>(s.lineType));
        player.service.SendAppendLine(std::span(s.xs).subspan(1), std::span(s.ys).subspan(1));
        player.service.SendFinalStroke(s);
        player.service.SendEndLine();
    }

    // There must be a session in the world, so call this and OwnStrokes only once the drawing is
    // open.
    static GuidedDrawingSession& Session() { return *World::Current().Find<GuidedDrawingSession>(); }
    static size_t OwnStrokes() {
        size_t count = Session().StepManager()->CurrentStep()->Lines.size();
        for (const Step* step : Session().StepManager()->GetCompletedSteps()) count += step->Lines.size();
        return count;
    }
    // What Mia's game displays of the others, whereas StrokesStored asks what a player's service
    // has kept.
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
    // Optional, so that they can be made after the game has started. They go before `server`,
    // which belongs to the base class and on which they were made.
    std::optional<RoomPlayer> tom, zoe;
    const MultiplayerDrawingConfig* drawing = nullptr;
    std::vector<std::string> banners;
};

}  // namespace quenrel

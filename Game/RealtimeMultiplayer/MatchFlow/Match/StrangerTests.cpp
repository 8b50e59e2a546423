// A whole match with a member who does all to spoil it. The others finish, with what they have drawn.
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawCompleteState.h"
#include "Game/Testing/LiveMatch.h"
#include "Game/Testing/Stranger.h"

namespace quenrel {
namespace {

using namespace testing;

// For longer: QUENREL_STRANGER=600 ./test --sanitize Stranger
double SecondsWithStranger() {
    const char* asked = std::getenv("QUENREL_STRANGER");
    return asked ? std::atof(asked) : 20;
}

TEST_F(LiveMatch, IsFinishedInSpiteOfAStranger) {
    Begin();
    // Two of them fill the room. The third gets in when somebody's line breaks.
    RoomPlayer eve(server, "Eve"), ivy(server, "Ivy");
    std::deque<Stranger> strangers;
    CancelSource gone;
    for (RoomPlayer* player : {&*zoe, &eve, &ivy}) {
        strangers.emplace_back(*player, kRoom, kPassword,
                               std::vector<std::string>{"uid:Tom", Mia().GetLocalRealtimePlayerId()});
        RunSafe(strangers.back().StayAsync(gone.Token()), "A stranger");
    }

    // Mia draws and takes back, and loses her line now and then. Tom draws on.
    const double end = Time::RealNow() + SecondsWithStranger();
    int tomsStrokes = 0;
    for (int round = 0; Time::RealNow() < end; ++round) {
        Draw(*tom, ++tomsStrokes);
        Play("stroke 800,500 900,560 1000,500\nstroke 800,400 900,460 1000,400\ntap BackButton\ntap BackButton");
        EXPECT_EQ(OwnStrokes(), 0u);
        if (round % 20 != 5) continue;
        BreakAndReconnect();
        EXPECT_TRUE(World::Current().FindNode("RealtimeDrawnStepsRoot_IceCreamTower_0")) << "another part or picture";
        ASSERT_LE(StrokesShown().size(), 3u);
    }
    Robot robot(game->loop);
    DrawAllSteps(robot, {.speed = 4000});
    tom->service.SendDrawStats({.accuracy = 0.5f});
    gone.Cancel();
    ASSERT_TRUE(Reaches<RealtimeMultiplayerDrawCompleteState>());
    game->loop.StepFor(5);
    EXPECT_GT(strangers[0].returns, 10);
    // Both have the same of each other, in the same ink.
    const auto honestStrokes = [this](IRealtimeMultiplayerService& where) {
        std::set<std::pair<uint32_t, bool>> strokes;
        for (const FinalStrokeData& stroke : where.BuildDrawingSnapshot().strokes) {
            const int player = stroke.actorNumber;
            if (player != Mia().LocalPlayer().Number && player != tom->service.LocalPlayer().Number) continue;
            strokes.emplace(RealtimeDrawingStateStore::NameOf(player, stroke), stroke.isPlain);
        }
        return strokes;
    };
    EXPECT_EQ(honestStrokes(Mia()), honestStrokes(tom->service));
    EXPECT_GT(honestStrokes(Mia()).size(), static_cast<size_t>(tomsStrokes));

    const auto saved = Get<IDrawingSaveService>().GetSavedDrawings();
    ASSERT_THAT(saved, SizeIs(1));
    const std::vector<OpponentDrawingData> parts = Get<IDrawingSaveService>().LoadDrawing(saved[0].Id)->Data.Opponents;
    EXPECT_LE(parts.size(), 3u);
    const auto toms = std::ranges::find(parts, "Tom", &OpponentDrawingData::PlayerName);
    ASSERT_NE(toms, parts.end());
    EXPECT_EQ(std::ssize(toms->Lines), tomsStrokes);
}

}  // namespace
}  // namespace quenrel

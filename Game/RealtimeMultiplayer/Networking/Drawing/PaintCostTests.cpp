#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"

#include <gtest/gtest.h>

#include "Engine/Data/Json.h"
#include "Game/App/GameApp.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/Testing/RubbedPart.h"

namespace quenrel {
namespace {

using Store = RealtimeDrawingStateStore;

TEST(PaintShare, LastsForAnyPartRubbedOverInEveryStepWithTheWidestWatercolour) {
    GameApp::OpenResources();
    int parts = 0;
    for (const char* drawing : {"WaterAndFire", "BeeAndFlower", "IceCreamTower", "SnowFriends", "TeaParty",
                                "DragonFamily", "AnimalTrain", "CoralReef"}) {
        for (int index = 0; const auto part = DrawingTemplate::LoadPart(drawing, index); ++index, ++parts) {
            double cost = 0;
            for (const FinalStrokeData& stroke : RubOver(*part)) cost += PaintCostOf(stroke);
            EXPECT_LT(cost, kPaintShare) << drawing << " " << index;
        }
    }
    EXPECT_GT(parts, 20);
}

// Actor 2 fills the page. Gives for each stroke whether it is still painted.
struct PaintShareInARoom : testing::Test {
    PaintShareInARoom() {
        seats.Open(2);
        seats.EnterSelf(1, "");
        seats.Enter(2, "", "Tom");
    }
    bool Scribble(int number, int actor = 2) {
        FinalStrokeData stroke = WideWash(0, number);
        for (int i = 0; i < 20; ++i) {
            stroke.xs.push_back(static_cast<float>(i));
            stroke.ys.push_back(i % 2 ? 6 : -6);
        }
        return store.AddFinalStroke(actor, stroke);
    }
    static std::vector<bool> PaintedIn(const RealtimeDrawingStateStore& store) {
        std::vector<bool> painted;
        for (const auto& item : store.BuildSnapshot(1).strokes) painted.push_back(!item.stroke.isPlain);
        return painted;
    }

    RoomSeats seats;
    RealtimeDrawingStateStore store{seats};
};

TEST_F(PaintShareInARoom, IsTheSameForEverybodyHoweverTheStrokesCame) {
    std::vector<bool> painted;
    for (int number = 0; number < 100; ++number) painted.push_back(Scribble(number));
    EXPECT_TRUE(painted[0]);
    EXPECT_LT(std::ranges::count(painted, true), 10);
    EXPECT_TRUE(std::ranges::is_sorted(painted, std::greater<>()));
    EXPECT_EQ(PaintedIn(store), painted);

    RealtimeDrawingStateStore returned(seats);
    returned.ApplySnapshot(FromJson<RealtimeDrawingSnapshotDto>(ToJson(store.BuildSnapshot(1))));
    EXPECT_EQ(PaintedIn(returned), painted);
}

TEST_F(PaintShareInARoom, ComesBackWithAnUndoButNotWithAnotherPlayer) {
    int number = 0;
    while (Scribble(number)) ++number;
    store.RemoveLatestStroke(2);
    store.RemoveLatestStroke(2);
    EXPECT_TRUE(Scribble(++number));
    EXPECT_FALSE(Scribble(++number));

    seats.Leave(2);
    seats.Enter(3, "", "Zoe");
    ASSERT_EQ(seats.SeatOf(3), seats.SeatOf(2));
    EXPECT_FALSE(Scribble(++number, 3));
    EXPECT_TRUE(Scribble(++number, 1));
}

// Tom's line breaks, and somebody has his seat until he is back.
TEST_F(PaintShareInARoom, IsNotUsedUpByWhoHasTheSeatMeanwhile) {
    EXPECT_TRUE(Scribble(0));
    seats.Leave(2);
    seats.Enter(3, "", "Zoe");
    for (int number = 1; number < Store::kMostStrokesOfASeat + 10; ++number) Scribble(number, 3);
    EXPECT_EQ(store.StrokeCount(), Store::kMostStrokesOfASeat);
    seats.Leave(3);
    seats.Enter(4, "", "Tom");
    EXPECT_TRUE(Scribble(1, 4));
    EXPECT_TRUE(Scribble(0, 4)) << "one that is known";
    EXPECT_EQ(store.StrokeCount(), Store::kMostStrokesOfASeat + 1);
}

}  // namespace
}  // namespace quenrel

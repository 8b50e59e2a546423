/*
 * Checks that the paint share is wide enough for honest drawing and runs out for a scribbler. The
 * first test adds up the cost of whole drawing parts. The others fill a state store with large
 * strokes and watch which of them turn plain, also after a snapshot, an undo and a change of
 * player.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"

#include <gtest/gtest.h>

#include "Engine/Data/Json.h"
#include "Game/App/GameApp.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/Testing/RubbedPart.h"

namespace quenrel {
namespace {

TEST(PaintShare, LastsForAnyPartRubbedOverInEveryStepWithTheWidestWatercolour) {
    GameApp::OpenResources();
    int parts = 0;
    for (const char* drawing : {"WaterAndFire", "BeeAndFlower", "IceCreamTower", "SnowFriends", "TeaParty",
                                "DragonFamily", "AnimalTrain", "CoralReef"}) {
        // Indices count up from 0 until a drawing has no further part.
        for (int index = 0; const auto part = DrawingTemplate::LoadPart(drawing, index); ++index, ++parts) {
            double cost = 0;
            for (const FinalStrokeData& stroke : RubOver(*part)) cost += PaintCostOf(stroke);
            EXPECT_LT(cost, kPaintShare) << drawing << " " << index;
        }
    }
    // Without this the test would also pass if no part had loaded, as the inner loop would never
    // run.
    EXPECT_GT(parts, 20);
}

// Somebody fills the page. Gives for each stroke whether it is still painted.
struct PaintShareInARoom : testing::Test {
    bool Scribble(int number, int player = 2) {
        FinalStrokeData stroke = WideWash(0, number);
        // The zigzag spans at least 19 by 12 units. Its sheet alone costs more than 15 + 7.5 * 19
        // * 12 = 1725, so a share of 5500 is gone after a few strokes.
        for (int i = 0; i < 20; ++i) {
            stroke.xs.push_back(static_cast<float>(i));
            stroke.ys.push_back(i % 2 ? 6 : -6);
        }
        const FinalStrokeData* kept = store.AddFinalStroke(player, stroke);
        return kept && !kept->isPlain;
    }
    static std::vector<bool> PaintedIn(const RealtimeDrawingStateStore& store) {
        std::vector<bool> painted;
        for (const FinalStrokeData& stroke : store.BuildSnapshot(2).strokes) painted.push_back(!stroke.isPlain);
        return painted;
    }

    RealtimeDrawingStateStore store;
};

TEST_F(PaintShareInARoom, IsTheSameForEverybodyHoweverTheStrokesCame) {
    std::vector<bool> painted;
    for (int number = 0; number < 100; ++number) painted.push_back(Scribble(number));
    EXPECT_TRUE(painted[0]);
    EXPECT_LT(std::ranges::count(painted, true), 10);
    // Sorted by greater means that all painted strokes come before the first plain one.
    EXPECT_TRUE(std::ranges::is_sorted(painted, std::greater<>()));
    EXPECT_EQ(PaintedIn(store), painted);

    RealtimeDrawingStateStore returned;
    returned.ApplySnapshot(FromJson<RealtimeDrawingSnapshotDto>(ToJson(store.BuildSnapshot(2))));
    EXPECT_EQ(PaintedIn(returned), painted);
}

TEST_F(PaintShareInARoom, ComesBackWithAnUndoAndIsThePlayersOwn) {
    int number = 0;
    while (Scribble(number)) ++number;
    // The latest stroke is the plain one that ended the loop, and taking it back frees nothing.
    // The second removal takes a painted one, which makes room for exactly one more.
    store.RemoveLatestStroke(2);
    store.RemoveLatestStroke(2);
    EXPECT_TRUE(Scribble(++number));
    EXPECT_FALSE(Scribble(++number));
    EXPECT_TRUE(Scribble(++number, 3));
}

}  // namespace
}  // namespace quenrel

/*
 * Tests the store by itself, with no room or network. The strokes mostly come from NumberedStroke
 * and are told apart by their sorting order, so NumbersOf shows a player's drawing as a short list
 * of numbers. Between them the tests go through keys, undo, snapshots, thinning and the limits on
 * space.
 */
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"

#include <gtest/gtest.h>

#include "Engine/Base/Log.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/Testing/RoomStrokes.h"

namespace quenrel {
namespace {

using Store = RealtimeDrawingStateStore;

struct RoomStrokeStore : testing::Test {
    std::vector<int> NumbersOf(int player) const {
        std::vector<int> numbers;
        for (const FinalStrokeData& stroke : store.BuildSnapshot(player).strokes)
            numbers.push_back(stroke.sortingOrder);
        return numbers;
    }
    Store store;
};

TEST_F(RoomStrokeStore, KnowsAStrokeByItsOwnerBrushAndEnds) {
    FinalStrokeData stroke{0, " p1 ", 2, 0.25f, 1, 0.5f, -0.0001f, 1, "", 0, {0.125f, 7, 2.5f}, {1, 7, -3}, 4};
    // The id is trimmed, and the green of 0.5 stays while the blue of -0.0001 rounds to "0". Of
    // the three points only the first and the last appear.
    EXPECT_EQ(Store::BuildStrokeKey(0, stroke), "p1|2|4|3|0.125,1|2.5,-3|0.25|1,0.5,0,1");
    EXPECT_EQ(Store::BuildStrokeKey(9, {.playerId = "p1", .stepIndex = -1, .lineType = 4}), "actor:9|0|4|empty");
    EXPECT_EQ(Store::RoundKey(-0.0625f), "-0.063");

    EXPECT_TRUE(store.AddFinalStroke(1, stroke));
    // Only the middle point moves, which the key doesn't show, so the stroke still counts as the
    // same.
    stroke.xs[1] = 8;
    EXPECT_FALSE(store.AddFinalStroke(1, stroke));
    EXPECT_FALSE(store.AddFinalStroke(0, NumberedStroke(1)));
    EXPECT_FALSE(store.AddFinalStroke(1, NumberedStroke(2, 1)));
    // None of the three refusals above counts as a change.
    EXPECT_EQ(store.Revision(), 1);
    EXPECT_TRUE(store.AddFinalStroke(2, stroke)) << "of the same account, on another machine";
}

TEST_F(RoomStrokeStore, UndoesAPlayersLatestWhichMayThenBeDrawnAgain) {
    for (const int number : {1, 2, 3, 4}) store.AddFinalStroke(number == 4 ? 2 : 1, NumberedStroke(number));
    EXPECT_TRUE(store.RemoveLatestStroke(1));
    EXPECT_FALSE(store.RemoveLatestStroke(3));
    // The owner is part of the name, so a name made for player 1 finds nothing among the strokes
    // of player 2.
    EXPECT_FALSE(store.RemoveStroke(2, Store::NameOf(1, NumberedStroke(2))));
    // The first undo took stroke 3 and its name, so the same stroke is new again.
    store.AddFinalStroke(1, NumberedStroke(3));
    EXPECT_TRUE(store.RemoveStroke(1, Store::NameOf(1, NumberedStroke(1))));
    EXPECT_EQ(NumbersOf(1), (std::vector{2, 3}));
    EXPECT_EQ(NumbersOf(2), std::vector{4});
}

TEST_F(RoomStrokeStore, TakesWhatAPlayerTellsInPlaceOfAllThatWasKnownOfThem) {
    for (const int player : {1, 2}) store.AddFinalStroke(player, NumberedStroke(player));
    store.AddOrUpdateStats({0.5f, 60, 9, 1});
    // A stroke and stats have come, but neither says that this is all there is.
    EXPECT_FALSE(store.Knows(1));
    // The second 3 is dropped as a repeat. Stroke 1 and the stats were known before and aren't
    // told again, so they go.
    store.ApplySnapshot({.ownerActorNumber = 1, .strokes = {NumberedStroke(3), NumberedStroke(4), NumberedStroke(3)}});
    EXPECT_TRUE(store.Knows(1));
    EXPECT_EQ(NumbersOf(1), (std::vector{3, 4}));
    EXPECT_EQ(NumbersOf(2), std::vector{2});
    EXPECT_FALSE(store.TryGetStats(1));
}

TEST_F(RoomStrokeStore, KnowsALongStrokeHoweverOftenItWasThinnedOnItsWay) {
    const FinalStrokeData sent = NumberedStroke(1, 9000);
    store.AddFinalStroke(1, sent);
    // Thinned once on its way, it must still end up with the name of the one that the store
    // thinned from the full length.
    EXPECT_FALSE(store.AddFinalStroke(1, RealtimeFinalStrokeTrafficOptimizer::SimplifyFinalStroke(sent)));
}

TEST_F(RoomStrokeStore, HasRoomForTheOthersWhenOneNeverStops) {
    const LogCapture log;
    // With two points a stroke counts as 320 + 16 * 4 = 384 bytes and its layer's name, so the
    // space is used up after 5208 strokes at the latest, before the limit of 6000.
    for (int i = 0; i < 7000; ++i) store.AddFinalStroke(1, NumberedStroke(i, 2));
    for (int i = 0; i < 1100; ++i) store.AddFinalStroke(2, NumberedStroke(i, 200));
    store.AddFinalStroke(3, NumberedStroke(1));
    EXPECT_GT(NumbersOf(1).size(), 4000u);
    EXPECT_LT(NumbersOf(2).size(), 400u);
    EXPECT_EQ(NumbersOf(3).size(), 1u);

    // One undo gives back the space of a stroke, and another of the same length fits in.
    store.RemoveLatestStroke(2);
    store.AddFinalStroke(2, NumberedStroke(5000, 200));
    EXPECT_EQ(NumbersOf(2).back(), 5000);
}

}  // namespace
}  // namespace quenrel

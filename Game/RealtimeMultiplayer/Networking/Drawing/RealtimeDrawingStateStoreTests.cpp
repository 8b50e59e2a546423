#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"

#include <gtest/gtest.h>

#include "Engine/Base/Log.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"
#include "Game/Testing/RoomStrokes.h"

namespace quenrel {
namespace {

using Store = RealtimeDrawingStateStore;
using Order = std::vector<std::array<int, 3>>;  // sequence, actor, the stroke's number

Order OrderOf(const Store& store) {
    Order order;
    for (const Store::Item& item : store.BuildSnapshot(0).strokes) {
        order.push_back({item.sequence, item.stroke.actorNumber, item.stroke.sortingOrder});
    }
    return order;
}

// Three players in a room for four.
struct RoomStrokeStore : testing::Test {
    RoomStrokeStore() {
        seats.Open(4);
        for (const int actor : {1, 2, 3}) seats.Enter(actor, "p" + std::to_string(actor), "");
    }
    RoomSeats seats;
    Store store{seats};
};

TEST_F(RoomStrokeStore, KnowsAStrokeByItsOwnerBrushAndEnds) {
    FinalStrokeData stroke{0, " p1 ", 2, 0.25f, 1, 0.5f, -0.0001f, 1, "", 0, {0.125f, 7, 2.5f}, {1, 7, -3}, 4};
    EXPECT_EQ(Store::BuildStrokeKey(9, stroke), "p1|2|4|3|0.125,1|2.5,-3|0.25|1,0.5,0,1");
    EXPECT_EQ(Store::BuildStrokeKey(9, {.stepIndex = -1, .lineType = 4}), "actor:9|0|4|empty");
    EXPECT_EQ(Store::RoundKey(-0.0625f), "-0.063");

    store.AddFinalStroke(1, stroke);
    stroke.xs[1] = 8;
    store.AddFinalStroke(1, stroke);
    store.AddFinalStroke(0, NumberedStroke(1));
    store.AddFinalStroke(1, NumberedStroke(2, 1));
    EXPECT_EQ(store.StrokeCount(), 1);
    EXPECT_EQ(store.Revision(), 1);
}

TEST_F(RoomStrokeStore, UndoesAnActorsLatestWhichMayThenBeDrawnAgain) {
    for (const int number : {1, 2, 3, 4}) store.AddFinalStroke(number == 4 ? 2 : 1, NumberedStroke(number));
    EXPECT_TRUE(store.RemoveLatestStroke(1));
    EXPECT_FALSE(store.RemoveLatestStroke(3));
    store.AddFinalStroke(1, NumberedStroke(3));
    EXPECT_EQ(OrderOf(store), (Order{{1, 1, 1}, {2, 1, 2}, {4, 2, 4}, {5, 1, 3}}));
    EXPECT_EQ(store.Revision(), 6);

    store.Clear();
    store.AddFinalStroke(1, NumberedStroke(1));
    EXPECT_EQ(OrderOf(store), (Order{{1, 1, 1}}));
    EXPECT_EQ(store.Revision(), 1);
}

TEST_F(RoomStrokeStore, MergesWhatIsNewInASnapshot) {
    store.AddFinalStroke(1, NumberedStroke(1));
    RealtimeDrawingSnapshotDto snapshot{.revision = 20,
                                        .strokes = {{2, 7, NumberedStroke(2)},
                                                    {1, 2, NumberedStroke(1)},
                                                    {2, 0, NumberedStroke(3)},
                                                    {2, 3, NumberedStroke(4)},
                                                    {2, 4, NumberedStroke(4)},
                                                    {0, 5, NumberedStroke(5)}},
                                        .removedActors = {0, 2, 5}};
    EXPECT_TRUE(store.ApplySnapshot(snapshot));
    EXPECT_EQ(OrderOf(store), (Order{{2, 1, 1}, {3, 2, 4}, {7, 2, 2}, {8, 2, 3}}));
    EXPECT_FALSE(store.ApplySnapshot(snapshot));
    EXPECT_EQ(store.Revision(), 21);

    snapshot.stats = {{0.5f, 60, 9, 2}, {0.9f, 1, 1, 0}};
    EXPECT_TRUE(store.ApplySnapshot(snapshot));
    EXPECT_EQ(store.GetAllStats(), (std::map<int, DrawStatsDTO>{{2, snapshot.stats[0]}}));
    EXPECT_EQ(store.TryGetStats(2), snapshot.stats[0]);
    store.AddFinalStroke(2, NumberedStroke(2));
    EXPECT_EQ(store.BuildSnapshot(1).removedActors, std::vector{5});
}

TEST_F(RoomStrokeStore, UndoesTheSameStrokeAsItsAuthor) {
    FinalStrokeData twin = NumberedStroke(2);
    twin.sortingOrder = 3;
    store.AddFinalStroke(1, twin);  // heard before the snapshot is there
    store.ApplySnapshot({.strokes = {{1, 4, NumberedStroke(1)}, {1, 5, NumberedStroke(2)}}});
    store.RemoveLatestStroke(1);
    EXPECT_EQ(OrderOf(store), (Order{{4, 1, 1}, {5, 1, 2}}));
}

TEST_F(RoomStrokeStore, KnowsALongStrokeHoweverOftenItWasThinnedOnItsWay) {
    const FinalStrokeData sent = NumberedStroke(1, 9000);
    Store master(seats), returning(seats);
    master.AddFinalStroke(1, sent);
    returning.AddFinalStroke(1, RealtimeFinalStrokeTrafficOptimizer::SimplifyFinalStroke(sent));
    EXPECT_FALSE(returning.ApplySnapshot(master.BuildSnapshot(1)));
}

TEST_F(RoomStrokeStore, HasRoomForTheOthersWhenOneNeverStops) {
    const LogCapture log;
    for (int i = 0; i < 7000; ++i) store.AddFinalStroke(1, NumberedStroke(i, 2));
    for (int i = 0; i < 1100; ++i) store.AddFinalStroke(2, NumberedStroke(i, 200));
    store.AddFinalStroke(3, NumberedStroke(1));
    EXPECT_EQ(store.StrokeCount(), Store::kMostStrokesOfASeat + Store::kMostPointsOfASeat / 200 + 1);

    store.RemoveLatestStroke(2);
    store.AddFinalStroke(2, NumberedStroke(5000, 200));
    EXPECT_EQ(OrderOf(store).back()[2], 5000);
}

}  // namespace
}  // namespace quenrel

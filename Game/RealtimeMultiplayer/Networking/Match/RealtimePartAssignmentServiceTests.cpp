/*
 * Plays the assignment through with three players in one test room, and checks the map text and
 * the shuffle on their own. The fixture's Prepare lets mia publish and keeps the resulting mode
 * and version; Accept lets a player acknowledge and compares against that kept version. A test
 * that gets its version in another way therefore has to set the field before it calls Accept.
 */
#include "Game/RealtimeMultiplayer/Networking/Match/RealtimePartAssignmentService.h"

#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;
using Service = RealtimePartAssignmentService;

struct PartAssignment : TestRoom {
    PartAssignment() { Gather({&mia, &tom, &zoe}); }

    void Prepare(bool preferRandom = true) {
        // ASSERT_TRUE returns from this helper alone, so a test goes on after a failure here.
        ASSERT_TRUE(mia.service.PreparePartAssignmentForStart(3, preferRandom, isRandom, version));
        Settle();
    }
    // Returns a value, which is why it uses EXPECT: the ASSERT macros need a void function.
    int Accept(RoomPlayer& player, int totalParts = 3) {
        int part = 0, accepted = 0;
        EXPECT_TRUE(player.service.AcceptCurrentPartAssignment(totalParts, part, accepted));
        EXPECT_EQ(accepted, version);
        Settle();
        return part;
    }
    bool AllHaveAccepted() { return mia.service.HasAllPlayersAcceptedCurrentPartAssignment(); }

    bool isRandom = false;
    int version = 0;
};

TEST_F(PartAssignment, GivesThreePlayersThreeDifferentPartsAnewAtEachStart) {
    std::set<std::vector<int>> seen;
    for (int start = 1; start <= 12; ++start) {
        Prepare();
        EXPECT_TRUE(isRandom);
        EXPECT_EQ(version, start);
        // From the second start on, the players still carry the acknowledgement of the start
        // before, which must not count for the new version.
        EXPECT_FALSE(AllHaveAccepted());
        const std::vector parts = {Accept(mia), Accept(tom), Accept(zoe)};
        EXPECT_THAT(parts, UnorderedElementsAre(0, 1, 2));
        EXPECT_TRUE(AllHaveAccepted());
        int part = -1;
        EXPECT_TRUE(tom.service.TryResolveAssignedPartIndex(3, part));
        EXPECT_EQ(part, parts[1]);
        seen.insert(parts);
    }
    // Two starts may well draw the same split, so the test asks for more than one among twelve,
    // not for twelve different ones.
    EXPECT_GT(seen.size(), 1u);
}

TEST_F(PartAssignment, FallsBackToTheOrderWhenOneNeverAcknowledges) {
    Prepare();
    Accept(mia);
    Accept(tom);
    EXPECT_FALSE(AllHaveAccepted());

    ASSERT_TRUE(mia.service.PublishOrderPartAssignmentFallback(version));
    EXPECT_EQ(version, 2);
    // Zoe has acknowledged nothing; order mode alone makes this true.
    EXPECT_TRUE(AllHaveAccepted());
    Settle();
    EXPECT_EQ(Accept(tom), -1);
    int part = 0;
    EXPECT_FALSE(zoe.service.TryResolveAssignedPartIndex(3, part));
    EXPECT_EQ(part, -1);
}

TEST_F(PartAssignment, GoesByOrderWhenAGameKnowsNoOtherWayAndIsTheMastersAlone) {
    int part = 0;
    EXPECT_FALSE(tom.service.PreparePartAssignmentForStart(3, true, isRandom, version));
    EXPECT_FALSE(tom.service.PublishOrderPartAssignmentFallback(version));
    EXPECT_FALSE(tom.service.AcceptCurrentPartAssignment(3, part, version));
    EXPECT_FALSE(AllHaveAccepted());
    Prepare(false);
    EXPECT_FALSE(isRandom);

    // 6 is without bit 1, so random mode is refused although mia prefers it. Initialize later adds
    // the bit, giving 7.
    zoe.client.SetLocalProperties({{"rtCaps", 6}});
    Settle();
    Prepare();
    EXPECT_FALSE(isRandom);
    EXPECT_THAT(tom.service.CurrentRoom()->CustomProperties,
                IsSupersetOf(Properties{{"pMode", "order"}, {"pVer", 2}, {"pSeed", 0}, {"pMap", ""}}));
    zoe.service.Initialize("");
    EXPECT_EQ(zoe.service.LocalPlayer().CustomProperties.at("rtCaps"), RoomValue(7));
}

TEST_F(PartAssignment, MakesTheBestOfWhatOtherGamesWrite) {
    zoe.client.SetRoomProperties({{"pMode", "random"}, {"pVer", INT64_MAX}, {"pMap", "1:9;2:0"}});
    zoe.client.SetLocalProperties({{"pAck", " +1 "}});
    Settle();
    // What Accept should find: INT64_MAX clamped to the largest int. From there the next Prepare
    // wraps to version 1, which zoe's " +1 " already acknowledges, so she needs no Accept.
    version = INT32_MAX;
    EXPECT_EQ(Accept(mia), 2);
    EXPECT_EQ(Accept(mia, 0), 0);

    Prepare();
    EXPECT_EQ(version, 1);
    Accept(mia);
    Accept(tom);
    EXPECT_TRUE(AllHaveAccepted());
}

TEST(PartMap, LeavesOutWhatMakesNoSense) {
    EXPECT_EQ(Service::BuildPartMap({{5, 1}, {1, 2}, {2, 0}}), "1:2;2:0;5:1");
    // Player 2 appears twice and keeps the later part 0. The others fail on a missing colon, an
    // unreadable number, a player below 1 or a negative part.
    EXPECT_THAT(Service::TryParsePartMap(";;2:1;x:3;4:-1;0:1;5:1:1;6;7:;2:0"), ElementsAre(Pair(2, 0)));
}

TEST(PartMap, RepeatsThePartsForMorePlayersAndCanComeOutEveryWay) {
    std::set<std::vector<int>> seen;
    for (int seed = 1; seed <= 100; ++seed) {
        const std::vector<int> parts = Service::BuildShuffledParts(3, 4, seed * 7919);
        EXPECT_EQ(parts.at(3), parts[0]);
        seen.insert(parts);
    }
    // Three parts can be ordered in 3! = 6 ways, and the fourth entry repeats the first, so it
    // adds no further variants.
    EXPECT_EQ(seen.size(), 6u);
    EXPECT_THAT(Service::BuildShuffledParts(0, 2, 1), ElementsAre(0, 0));
}

}  // namespace
}  // namespace quenrel

#include "Game/RealtimeMultiplayer/Networking/Client/RoomSeats.h"

#include <gtest/gtest.h>

#include "Game/RealtimeMultiplayer/Networking/Client/ReturnKeys.h"

namespace quenrel {
namespace {

// The game is Mia's, who is actor 1 and has seat 0. Tom and Zoe are 2 and 3, and have seats 1 and 2.
struct SeatsForThree : testing::Test {
    SeatsForThree() {
        seats.Open(3);
        seats.EnterSelf(1, "mia");
        seats.Enter(2, "tom", "Tom");
        seats.Enter(3, "zoe", "Zoe");
    }
    RoomSeats seats;
};

TEST_F(SeatsForThree, AreNoMoreForWhoReturnsUnderEverNewNames) {
    for (int actor = 3; actor < 200; ++actor) {
        seats.Leave(actor);
        seats.Enter(actor + 1, "id" + std::to_string(actor), "Name" + std::to_string(actor));
        ASSERT_EQ(seats.SeatOf(actor + 1), 2);
        ASSERT_NE(seats.PlayerOf(actor + 1), seats.PlayerOf(actor));
    }
}

TEST_F(SeatsForThree, AreTheOldOnesForWhoReturnsAndThoseLeftLongestAgoForNewcomers) {
    seats.Leave(3);
    seats.Leave(2);
    seats.Enter(4, "eva", "Eva");
    EXPECT_EQ(seats.SeatOf(4), 2);
    seats.Enter(5, "tom", "Tommy");
    EXPECT_EQ(seats.SeatOf(5), 1);
    EXPECT_EQ(seats.PlayerOf(5), 2);

    // Eva has only had Zoe's, and can't take it from her by returning.
    seats.Leave(5);
    seats.Enter(6, "", " zoe ");
    EXPECT_EQ(seats.SeatOf(6), 2);
    EXPECT_FALSE(seats.Sits(4));
    seats.Leave(4);
    seats.Enter(7, "eva", "Eva");
    EXPECT_EQ(seats.SeatOf(7), 1);
    EXPECT_TRUE(seats.Sits(6));
}

TEST_F(SeatsForThree, StayWithFinishedParts) {
    seats.Finish(2);
    seats.Leave(2);
    seats.Enter(4, "eva", "Eva");
    EXPECT_EQ(seats.SeatOf(4), RoomSeats::kNone);
    EXPECT_FALSE(seats.Sits(4));
    seats.Enter(5, "tom", "Tom");
    EXPECT_EQ(seats.SeatOf(5), 1);
}

// A friend's old connection may hang for some seconds. Until the room has missed it, nobody is that friend returned.
TEST_F(SeatsForThree, AreNotTakenFromAnybodyWhoIsHere) {
    seats.Leave(3);
    seats.Enter(4, "tom", "Tom");
    EXPECT_FALSE(seats.Sits(4));
    seats.Leave(2);
    EXPECT_EQ(seats.SeatOf(4), 1);
    EXPECT_EQ(seats.PlayerOf(4), 2);

    seats.Enter(5, "tom", "Tom");
    seats.BeginToDraw(5);
    EXPECT_EQ(seats.SeatOf(5), 2);
    EXPECT_NE(seats.PlayerOf(5), 2);
    EXPECT_TRUE(seats.Sits(4));
}

TEST_F(SeatsForThree, AreFoundByAnIdThatIsToldLater) {
    seats.Learn(2, "tom@home");
    seats.Learn(3, "tom@home");
    seats.Leave(3);
    seats.Enter(4, "tom@home", "Eva");
    seats.Finish(3);
    seats.Leave(2);
    EXPECT_EQ(seats.SeatOf(4), 1);
    EXPECT_EQ(seats.Find(3)->Id, "zoe");
}

// Where no seat is free, whoever claims to be somebody may still turn out to be.
TEST_F(SeatsForThree, ComeBackOnceAnImpostorHasGone) {
    seats.Leave(2);
    seats.Enter(4, "tom", "Tom");
    seats.Enter(5, "tom", "Tom");
    seats.BeginToDraw(5);
    EXPECT_FALSE(seats.Sits(5));
    seats.Leave(4);
    EXPECT_EQ(seats.SeatOf(5), 1);
    EXPECT_EQ(seats.PlayerOf(5), 2);
}

// A key that was shown can be copied, but the next one can't be made from it.
TEST_F(SeatsForThree, AreKeptForWhoHasTheKey) {
    ReturnKeys keys;
    const std::string first = keys.For("Tigers");
    seats.Leave(3);
    seats.Enter(4, "eva", "Eva", first);
    for (int actor = 5; actor < 9; actor += 2) {
        seats.Leave(actor - 1);
        seats.Enter(actor, "eva", "Eva", actor == 5 ? first : "");
        EXPECT_NE(seats.PlayerOf(actor), 4);
        EXPECT_EQ(seats.Find(actor)->Id, "");
        keys.For("tigers");  // at a door that stayed closed
        seats.Enter(actor + 1, "eva", "Eva", keys.For("Tigers"));
        EXPECT_EQ(seats.PlayerOf(actor + 1), 4);
        EXPECT_TRUE(seats.Sits(actor + 1));
    }
}

// The key of a return can be copied before the room has missed the connection that it replaces.
TEST_F(SeatsForThree, AreKeptFromWhoCopiesAKeyWhileTheOldConnectionHangs) {
    for (const bool isLostFirst : {false, true}) {
        seats.Open(3);
        seats.EnterSelf(1, "mia");
        ReturnKeys keys;
        seats.Enter(4, "eva", "Eva", keys.For("Tigers"));
        const std::string shown = keys.For("Tigers");
        seats.Enter(5, "eva", "Eva", shown);
        if (isLostFirst) seats.Leave(5);
        seats.Enter(6, "eva", "Eva", shown);
        seats.Leave(4);
        seats.Leave(5);
        EXPECT_NE(seats.PlayerOf(6), 4);
        seats.Enter(7, "eva", "Eva", keys.For("Tigers"));
        EXPECT_EQ(seats.PlayerOf(7), 4);
        EXPECT_TRUE(seats.Sits(7));
    }
}

TEST_F(SeatsForThree, AreNotTakenByOurOwnConnectionWhoseAnswerWasLost) {
    ReturnKeys keys;
    seats.Open(3);
    seats.EnterSelf(1, "mia", keys.For("Tigers"));
    seats.LeaveAll();
    const std::string unanswered = keys.For("Tigers");
    seats.EnterSelf(3, "mia", keys.For("Tigers"));
    seats.Enter(2, "mia", "Mia", unanswered);
    EXPECT_FALSE(seats.Sits(2));
    EXPECT_EQ(seats.SitterIn(1), nullptr);
}

TEST_F(SeatsForThree, AreNobodysWhoOnlyLookedIntoTheLobby) {
    for (const int actor : {2, 3}) seats.Leave(actor);
    seats.Enter(4, "eva", "Eva");
    seats.Enter(5, "sam", "Sam");
    EXPECT_TRUE(seats.IsGuest(4));
    seats.ForgetAbsent();
    EXPECT_FALSE(seats.IsGuest(4));
    seats.Leave(5);
    seats.Enter(6, "tom", "Tom");
    EXPECT_TRUE(seats.IsGuest(6));
    EXPECT_TRUE(seats.Sits(4) && seats.Sits(6));
    seats.Leave(6);
    seats.Enter(7, "sam", "Sam");
    EXPECT_EQ(seats.SeatOf(7), seats.SeatOf(5));
    EXPECT_FALSE(seats.IsGuest(7));
}

TEST_F(SeatsForThree, OutlastOurOwnBreak) {
    seats.LeaveAll();
    EXPECT_FALSE(seats.CanGoOnAs(2)) << "another room of the same name";
    ASSERT_TRUE(seats.CanGoOnAs(6));
    seats.EnterSelf(6, "mia");
    seats.Enter(1, "mia", "Mia");  // the old connection
    seats.Enter(3, "zoe", "Zoe");
    seats.Enter(5, "mia", "Mia");  // so she says
    EXPECT_TRUE(seats.IsLocal(1) && seats.IsLocal(6));
    EXPECT_FALSE(seats.IsLocal(5));
    seats.BeginToDraw(5);
    EXPECT_EQ(seats.Find(5)->Id, "");
    EXPECT_EQ(seats.SeatOf(6), 0);
    EXPECT_EQ(seats.SeatOf(3), 2);

    seats.Recall(4, "tom");  // has been here, and gone again
    EXPECT_EQ(seats.PlayerOf(4), 2);
}

TEST_F(SeatsForThree, ShowAlsoWhatSomebodyDrewInOursMeanwhile) {
    seats.LeaveAll();
    seats.EnterSelf(6, "mia");
    for (const int actor : {2, 3}) seats.Enter(actor, "", "");
    seats.Recall(4, "eva");
    EXPECT_EQ(seats.SeatOf(4), 2);
    EXPECT_TRUE(seats.IsGuest(4));
    EXPECT_TRUE(seats.Sits(2));
}

}  // namespace
}  // namespace quenrel

// The way into rooms and out of them, for several players and the real server.
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

class RoomsTest : public TestRoom {
protected:
    // The result is ignored on purpose: outside a room TryGetRoomSnapshot leaves the list empty,
    // and the comparison fails by itself.
    static std::vector<RtPlayerInfo> PlayersSeenBy(RoomPlayer& player) {
        std::vector<RtPlayerInfo> players;
        int count = 0;
        player.service.TryGetRoomSnapshot(players, count);
        return players;
    }
    // Reads the player's own copy of the room, so a change made by somebody else shows only after
    // the loop has run. The player has to be in a room.
    static bool IsStartedFor(RoomPlayer& player) {
        return IsPropertyTrue(player.service.CurrentRoom()->CustomProperties, "go");
    }
};

TEST_F(RoomsTest, PlayersMeetByNameAndByInviteCodeAndPartAgain) {
    std::vector<std::string> seen;
    mia.service.OnPlayerEnteredRoomEvent.Subscribe(this, [&](const RealtimePlayer& player) {
        // The id must already be there when the event arrives, so it has to be published before
        // the player enters, not just afterwards.
        seen.push_back("+" + PropertyText(player.CustomProperties, "rtPid"));
    });
    zoe.service.OnPlayerLeftRoomEvent.Subscribe(this, [&](auto& player) { seen.push_back("-" + player.NickName); });
    Gather({&mia});
    EXPECT_EQ(mia.invite, "eu|Tigers|" + PasswordTag(kPassword));
    // A space, a zero-width space and a no-break space are mixed into the name; normalized, it is
    // "Tigers" again.
    tom.service.JoinRoom(" Ti\u200Bgers\u00A0", kPassword);
    EXPECT_THAT(News(tom), ElementsAre("joined"));
    // The bar may come encoded as %7C and the region in capitals. The tag is wrong on purpose: the
    // password given beside the invite decides.
    zoe.service.JoinRoomByInvite("EU%7CTigers|00000000", kPassword);
    EXPECT_THAT(News(zoe), ElementsAre("joined"));

    // Actor numbers are given in the order of entering, from 1.
    const std::vector<RtPlayerInfo> all{{1, "Mia"}, {2, "Tom"}, {3, "Zoe"}};
    for (RoomPlayer* player : {&mia, &tom, &zoe}) EXPECT_EQ(PlayersSeenBy(*player), all);
    std::string drawing;
    EXPECT_TRUE(zoe.service.TryGetForcedDrawingId(drawing));
    EXPECT_EQ(drawing, "Tiger");
    // Tom joined and did not create, so no invite was raised for him.
    EXPECT_EQ(tom.invite, "");

    mia.service.LeaveRoom();
    // 0 is the number of somebody who is in no room.
    EXPECT_EQ(mia.service.LocalActorNumber(), 0);
    EXPECT_THAT(News(mia), ElementsAre("left"));
    EXPECT_EQ(mia.client.State(), ClientState::ConnectedToMaster);
    EXPECT_TRUE(tom.client.IsMasterClient());
    // The arrivals are heard by Mia and the departure by Zoe, all into one list, which also checks
    // their order.
    EXPECT_THAT(seen, ElementsAre("+uid:Tom", "+uid:Zoe", "-Mia"));
}

TEST_F(RoomsTest, AWrongPasswordGetsNoGlimpseOfTheRoom) {
    Gather({&mia});
    mia.service.OnPlayerEnteredRoomEvent.Subscribe(this, [](auto&) { ADD_FAILURE() << "somebody got in"; });
    tom.client.JoinedRoom.Subscribe(this, [] { ADD_FAILURE() << "Tom got in"; });
    // Upper case, a space at the end, a zero in front: a password is neither trimmed nor compared
    // loosely.
    for (const char* guess : {"", "4711-ROAR", "4711-roar ", "04711-roar"}) {
        tom.service.JoinRoomByInvite(mia.invite, guess);
        EXPECT_THAT(News(tom), ElementsAre("wrong: Wrong password")) << guess;
    }
}

TEST_F(RoomsTest, EveryRefusalIsOneEventAndLeavesTheWayOpen) {
    Gather({&mia, &tom}, 2);
    RealtimeMultiplayerService& z = zoe.service;
    // ElementsAre with a single element also fails on a second event, so each refusal has to be
    // exactly one.
    const auto expect = [&](const char* news) { EXPECT_THAT(News(zoe), ElementsAre(news)); };
    z.JoinRoom("Lions", kPassword);
    expect("join failed: Game does not exist");
    z.JoinRoom(kRoom, kPassword);
    expect("join failed: Game full");
    z.CreateRoom(kRoom, 2, "", false, "", false);
    expect("create failed: Room name already exists");
    z.CreateRoom("Crowd", 9, "", false, "", false);
    expect("create failed: Invalid request");
    z.JoinRoom(kRoom, std::string(20'000, 'x'));
    expect("join failed: Invalid request");
    // This does parse as an invite, so it is refused as a failed join and not as an invalid code
    // like the next one but one.
    z.JoinRoomByInvite("eu|%FF", "");
    expect("join failed: Invalid request");
    // Without a region there is no invite code. This ends before any request begins, in
    // OnWrongMessage.
    z.JoinRoomByInvite("Tigers", kPassword);
    expect("wrong: Invalid invite code");
    z.JoinRoomByInvite("moon|Tigers", kPassword);
    expect("join failed: Failed to switch to invite region 'moon'");

    // Frees a seat in the room for two; otherwise the answer would be "Game full" again.
    tom.service.LeaveRoom();
    mia.client.SetRoomDoors(false, false);  // shuts out nobody
    // The room still forces its drawing, but the id is now blank. Zoe is let in by the server and
    // her own client takes her out again, hence the two pieces of news.
    mia.client.SetRoomProperties({{"dId", " "}});
    z.JoinRoom(kRoom, kPassword);
    EXPECT_THAT(News(zoe), ElementsAre("wrong: Room configuration is invalid", "left"));
    // Once nothing is forced, the blank id no longer matters.
    mia.client.SetRoomProperties({{"forceDraw", false}});
    z.JoinRoom(kRoom, kPassword);
    expect("joined");
}

TEST_F(RoomsTest, AMatchStartsWhenAllAreReadyAndThenTakesOnlyThoseWhoComeBack) {
    int goFlags = 0;
    tom.service.OnRoomGoFlagChanged.Subscribe(this, [&] { ++goFlags; });
    Gather({&mia});
    mia.service.SetLocalReady(true);
    mia.service.StartMatch();
    EXPECT_FALSE(IsStartedFor(mia)) << "alone";
    ComeBack(tom);
    // Neither of these makes him ready: what counts is the value that SetLocalReady writes.
    tom.client.SetLocalProperties({{"rdy", "true"}, {"ready", true}});
    Settle();
    mia.service.StartMatch();
    EXPECT_FALSE(IsStartedFor(mia)) << "Tom is not ready";
    tom.service.SetLocalReady(true);
    // Mia's client has to hear that Tom is ready before she starts, because StartMatch looks at
    // her copy of the players.
    Settle();
    tom.service.StartMatch();
    EXPECT_FALSE(IsStartedFor(tom)) << "Tom is not the master";
    mia.service.StartMatch();
    Settle();
    EXPECT_TRUE(IsStartedFor(tom));
    // One start is one event for Tom, although he hears of it from another client.
    EXPECT_EQ(goFlags, 1);

    LoseConnection(tom);
    ComeBack(tom);
    // Mia was 1 and Tom 2. He comes back under a new number, and being ready does not come back
    // with him.
    EXPECT_EQ(tom.service.LocalActorNumber(), 3);
    EXPECT_FALSE(mia.service.IsPlayerReady(mia.service.CurrentRoom()->FindPlayer(3)));
    tom.service.LeaveRoom();
    // Takes the news of leaving off the list, so that only the refusal is left to compare.
    News(tom);
    // The refusal has to come before he enters: a join that is let in and then left would disturb
    // the match.
    mia.service.OnPlayerEnteredRoomEvent.Subscribe(this, [](auto&) { ADD_FAILURE() << "Tom disturbs her"; });
    tom.service.JoinRoom(kRoom, kPassword);
    EXPECT_THAT(News(tom), ElementsAre("wrong: Room already started"));
}

// The remainder by 4 picks the ending: leaving, disconnecting, switching off during a region
// switch, or just switching off. The pause grows with round / 2, so switching off during a switch
// gets 1 frame in round 2, 3 in round 6 and 9 in round 18.
TEST_F(RoomsTest, TwentyRoomsInARowHoweverEachEnds) {
    for (int round = 0; round < 20; ++round) {
        const std::string name = fmt::format("Room{}", round);
        mia.service.CreateRoom(name, 2, kPassword, false, "", false);
        ASSERT_TRUE(loop.StepUntil([&] { return mia.client.InRoom(); }, 3)) << round;
        tom.service.JoinRoomByInvite(mia.invite, kPassword);
        ASSERT_TRUE(loop.StepUntil([&] { return tom.client.InRoom(); }, 3)) << round;
        // Being in some room is not enough: a late answer from an earlier round would put Tom into
        // the wrong one.
        ASSERT_EQ(tom.service.CurrentRoom()->Name, name);

        for (RealtimeMultiplayerService* service : {&mia.service, &tom.service}) {
            if (round % 4 == 0) service->LeaveRoom();
            if (round % 4 == 1) service->Disconnect();
            if (round % 4 == 2) RunSafe(service->SwitchRegionAsync("moon"), "A switch that is cut off");
            if (round % 4 >= 2) service->SetNetworkingEnabled(false);
        }
        for (int frame = 0; frame < round / 2; ++frame) loop.Step();  // the next room comes at every stage of that
        mia.service.SetNetworkingEnabled(true);
        tom.service.SetNetworkingEnabled(true);
    }
    EXPECT_THAT(mia.news, Each(Not(HasSubstr("failed"))));
    EXPECT_THAT(tom.news, Each(Not(HasSubstr("failed"))));
}

// The first two rooms don't exist. Their flows must stop without a word, or a failed join would
// stand beside the one "joined".
TEST_F(RoomsTest, ASecondRequestTakesThePlaceOfTheFirst) {
    Gather({&mia});
    tom.service.JoinRoomByInvite("eu|Lions", "");
    tom.service.JoinRoomByInvite("eu|Bears", "");
    tom.service.JoinRoomByInvite(mia.invite, kPassword);
    EXPECT_THAT(News(tom), ElementsAre("joined"));
}

TEST_F(RoomsTest, ACreateWhileAnotherAwaitsItsAnswerEndsInOneRoomAndItsInvite) {
    // Mia repeats the same request, which is dropped as a double tap. Tom asks for another name,
    // which has to replace the first.
    for (const auto& [player, first, second] : {std::tuple{&mia, "Lions", "Lions"}, {&tom, "Bears", "Wolves"}}) {
        player->service.CreateRoom(first, 2, "", false, "", false);
        // Only now is the first request with the server, so its answer is bound to meet the second
        // request.
        ASSERT_TRUE(loop.StepUntil([&] { return player->client.State() == ClientState::Joining; }, 3));
        player->service.CreateRoom(second, 2, "", false, "", false);
        // Long enough for a late answer to the first request to do its harm, if it could.
        loop.StepFor(15);
        ASSERT_THAT(player->news, ElementsAre("joined"));
        EXPECT_EQ(player->service.CurrentRoom()->Name, second);
        EXPECT_THAT(player->invite, HasSubstr(second));
    }
}

TEST_F(RoomsTest, NoLogLineShowsAPasswordOrItsTag) {
    Gather({&mia, &tom});
    const std::string tag = PasswordTag(kPassword);
    // One invite for each way to fail: no region, a region that can't be reached, a room that
    // doesn't exist, and the password itself pasted as an invite.
    for (const std::string& invite :
         {"|Tigers|" + tag, "moon|Tigers|" + tag, "eu|Lions|" + tag, std::string(kPassword)}) {
        zoe.service.JoinRoomByInvite(invite, kPassword);
        News(zoe);
    }
    zoe.service.JoinRoomByInvite(mia.invite, std::string(kPassword) + "!");
    News(zoe);
    zoe.service.JoinRoomByInvite(mia.invite, kPassword);
    EXPECT_THAT(News(zoe), ElementsAre("joined"));
    // Shows that the log is being recorded at all; without it the zeros below would prove nothing.
    EXPECT_GT(log.Count("Tigers"), 0);
    EXPECT_EQ(log.Count(kPassword), 0);
    EXPECT_EQ(log.Count(tag), 0);
    LoseConnection(zoe);
    ComeBack(zoe);
    // An empty ticket would make the count below meaningless.
    ASSERT_NE(zoe.service.Ticket(), "");
    EXPECT_EQ(log.Count(zoe.service.Ticket()), 0);
}

TEST_F(RoomsTest, TheLobbyListsPublicRoomsUntilTheyStart) {
    std::vector<PublicRoomInfoDTO> listed;
    zoe.service.OnPublicRoomListChanged.Subscribe(this, [&](auto& rooms) { listed = rooms; });
    mia.service.CreateRoom("Open", 3, kPassword, true, "Tiger", true);
    tom.service.CreateRoom("Private", 2, "", false, "", false);
    zoe.service.JoinRoom("Nowhere", "");  // which leaves her in the lobby
    loop.StepFor(3);
    // Opening the doors of a room that is not public must not bring it into the list.
    tom.service.ReopenRoom();
    loop.StepFor(2);
    EXPECT_THAT(listed, ElementsAre(PublicRoomInfoDTO{"Open", "Mia", "Tiger", 1, 3, true, false}));
    // Called directly, because StartMatch would refuse with Mia alone in the room.
    mia.service.SetRoomGo(true);
    loop.StepFor(2);
    EXPECT_THAT(listed, IsEmpty());
}

// In the second case the region is cut down to "eu", blanks and line breaks vanish from the name,
// and the fourth part is dropped. A lone percent sign stays as it is, and a missing tag becomes an
// empty one, hence the bar at the end of "us|100%|". Without a region or a room there is no code.
TEST(InviteCode, IsReadAsItComesOutOfLinksAndChats) {
    const std::pair<const char*, const char*> cases[] = {
        {"eu|Tigers|0A1B2C3D", "eu|Tigers|0A1B2C3D"},
        {" EU/* %7c Tig\r\ners %7C0A|more\n", "eu|Tigers|0A"},
        {"us|100%", "us|100%|"},
        {"|Tigers|0A", nullptr},
        {"eu| |0A", nullptr},
        {"Tigers", nullptr},
        {"", nullptr},
    };
    for (const auto& [text, expected] : cases) {
        const std::optional<InviteCode> code = TryParseInvite(text);
        EXPECT_EQ(code ? code->ToText() : "none", expected ? expected : "none") << text;
    }
}

}  // namespace
}  // namespace quenrel

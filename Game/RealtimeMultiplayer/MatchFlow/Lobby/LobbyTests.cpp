// One whole game in the lobby, beside players who are only a realtime service and do as the test says.
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/MainMenuState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/ReadyMarks.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/Services/Outreach/InviteLinks.h"
#include "Game/Testing/RoomStrokes.h"
#include "Game/Testing/RunningGame.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;
using Lobby = RealtimeMultiplayerLobbyState;

// Our game runs complete, with its screens, while Tom and Zoe are bare services on the same
// server. Password, drawing and seats are fields because creating the room and building the
// payload both read them. A test that wants others must set them before it calls Gather or Arrive.
class LobbyTest : public RunningGame {
protected:
    static constexpr const char *kRoom = "Tigers", *kPassword = "4711", *kDrawing = "WaterAndFire";

    void SetUp() override {
        Launch();
        Play("wait GroupView_Animals");
        Realtime().Initialize("Mia");
        tom.emplace(server, "Tom");
        zoe.emplace(server, "Zoe");
    }

    IRealtimeMultiplayerService& Realtime() { return Get<IRealtimeMultiplayerService>(); }
    // As Tom sees them, so a property counts here once it has gone through the server to another
    // client. He must be in a room.
    const Properties& RoomProperties() { return tom->service.CurrentRoom()->CustomProperties; }
    std::optional<RealtimeLobbyRecoverySession> Session() { return Get<RealtimeLobbyRecoveryCache>().TryPeek(); }
    void Settle() { game->loop.StepFor(0.5); }

    void Arrive(IRealtimeMultiplayerService& player, bool creates = false) {
        creates ? player.CreateRoom(kRoom, seats, password, password.empty(), drawing, true)
                : player.JoinRoom(kRoom, password);
        // A failed ASSERT leaves this helper but not the test that called it.
        ASSERT_TRUE(game->loop.StepUntil([&] { return player.CurrentRoom() != nullptr; }, 10));
        Settle();
    }
    // The first creates the room. Then our game goes to the lobby.
    void Gather(std::initializer_list<IRealtimeMultiplayerService*> players) {
        // One after the other, so the order in the list is also that of the actor numbers. With
        // Tom, our game and Zoe, ours is actor 2.
        for (IRealtimeMultiplayerService* player : players) Arrive(*player, player == *players.begin());
        Enter(Payload());
    }
    MultiplayerLobbyPayload Payload() {
        return {.EntryPayload = {Get<IDrawingDataService>().GetMultiplayerDrawingById(drawing), "", "", seats},
                .RoomName = kRoom,
                .InviteCode = Realtime().BuildInviteCode(kRoom, password),
                .Password = password,
                .IsPublic = password.empty()};
    }
    void Enter(MultiplayerLobbyPayload payload) {
        Get<StateMachine>().Enter<Lobby>(payload);
        Settle();
    }

    void GetReady(RoomPlayer& player) {
        SetLocalReady(player.client, true);
        Settle();
    }
    // From now on the player answers whenever the room's properties change. The 2 is the number of
    // parts in WaterAndFire, so this suits tests with that drawing. The two results are dropped,
    // as the call matters here for its answer to the master.
    void AcknowledgeParts(RoomPlayer& player) {
        player.service.OnRoomPropsUpdated.Subscribe(this, [&player] {
            int part = 0, version = 0;
            player.service.AcceptCurrentPartAssignment(2, part, version);
        });
    }
    // Writes a finished start into the room, past the usual dealing. The map lists actor and part,
    // so "1:2;3:0" gives part 2 to actor 1 and part 0 to actor 3. An empty map means that parts go
    // by order. All is written in one call, so that nobody sees Go without the parts.
    void StartWithParts(const std::string& map) {
        tom->client.SetRoomProperties({{RoomKeys::PartMode, std::string(map.empty() ? "order" : "random")},
                                       {RoomKeys::PartVersion, 1},
                                       {RoomKeys::PartMap, map},
                                       {RoomKeys::Go, true}});
        Settle();
    }
    // Afterwards the network works again, but our game is still out of the room and has to be
    // brought back by a tap.
    void LoseConnection() {
        Network().state = NetworkState::Off;
        Expect("Reconnect", "Connection was interrupted. Please try again.");
        Network().state = NetworkState::On;
    }

    void Expect(const std::string& button, const std::string& status, int seconds = 2) {
        // The time limit is given for the status. ShowStage sets the button before it, so the
        // label is in place by then.
        Play(fmt::format("expect StatusText text \"{}\" within {}\nexpect StartButtonLabel text \"{}\"", status,
                         seconds, button));
    }
    bool GoesToTheMatch(double seconds = 1) {
        // Leaving the lobby is not enough, for one can also leave it by cancelling, and then no
        // session remains. When the answer is false because the lobby stayed, the full time has
        // passed.
        return game->loop.StepUntil([this] { return !IsIn<Lobby>(); }, seconds) && Session();
    }

    LogCapture log;
    std::string password = kPassword, drawing = kDrawing;
    uint8_t seats = 4;
    std::optional<RoomPlayer> tom, zoe;
};

// An avatar that is too long for a room is left out without a word, so this one is from the catalogue that ships.
TEST_F(LobbyTest, TheOthersSeeTheNameAndTheAvatarThatThePlayerHasNow) {
    auto& avatar = Get<IAvatarService>();
    const AvatarConfig before = avatar.CurrentConfig();
    avatar.RandomizeDraft();
    RunSafe(avatar.SaveDraftAsync({}), "Saving the avatar");
    // If chance gave the same avatar again, the comparison at the end would prove nothing.
    ASSERT_NE(avatar.CurrentConfig(), before);
    Get<IProfileService>().SetDisplayName("SunnyOtter42");

    Play(fmt::format(R"(tap GroupView_art_battle
                        tap FriendsButton
                        tap MultiplayerItem_WaterAndFire
                        type CreateRoomNameInput "{}"
                        type CreateRoomPasswordInput "{}"
                        tap CreateRoomButton
                        wait InviteFriendButton)",
                     kRoom, kPassword));
    Arrive(tom->service);
    // Our game created the room and is therefore actor 1.
    const RealtimePlayer& seen = tom->service.CurrentRoom()->Players.at(1);
    EXPECT_EQ(seen.NickName, "SunnyOtter42");
    EXPECT_EQ(ReadRealtimeAvatar(PropertyText(seen.CustomProperties, PlayerKeys::Avatar)), avatar.CurrentConfig());
}

// --- starting --------------------------------------------------------------------------------------------------------

TEST_F(LobbyTest, TheMasterDealsOutThePartsAndStartsWhenAllAreReady) {
    Gather({&Realtime()});
    Expect("Waiting...", "Waiting for players...");
    Arrive(tom->service);
    // Before the start, because he has to answer when the parts are dealt.
    AcknowledgeParts(*tom);
    Expect("Start", "Press Start to ready");
    Play("tap StartButton");
    Expect("Ready...", "Waiting for opponent to ready...");

    GetReady(*tom);
    ASSERT_TRUE(GoesToTheMatch());
    Settle();
    EXPECT_TRUE(IsPropertyTrue(RoomProperties(), RoomKeys::Go));
    int tomsPart = -1;
    ASSERT_TRUE(tom->service.TryResolveAssignedPartIndex(2, tomsPart));
    // There are two parts for two players: if Tom has 0, ours is 1, and the other way round.
    EXPECT_EQ(Session()->LocalPartIndex, 1 - tomsPart);
    EXPECT_EQ(Session()->Ticket, Realtime().Ticket());
    EXPECT_EQ(Session()->Password, kPassword);
    EXPECT_THAT(Session()->CachedPlayers, SizeIs(2));
}

TEST_F(LobbyTest, WithoutAnAcknowledgementThePartsGoByOrderAfterFiveSeconds) {
    Gather({&Realtime(), &tom->service});
    GetReady(*tom);
    Play("tap StartButton");
    Expect("Starting...", "Starting...");
    // Tom is ready but does not acknowledge his part. The start must still be waiting after four
    // seconds and be through within two more.
    EXPECT_FALSE(GoesToTheMatch(4));
    ASSERT_TRUE(GoesToTheMatch(2));
    Settle();
    EXPECT_EQ(PropertyText(RoomProperties(), RoomKeys::PartMode), "order");
    // By order, actor 1 sits at place 0 and draws part 0.
    EXPECT_EQ(Session()->LocalPartIndex, 0);
}

TEST_F(LobbyTest, AGuestFollowsTheStartWithTheRoomsDrawingAndHasTheirOwnAgainOnLeaving) {
    Arrive(tom->service, true);
    Arrive(zoe->service);
    Arrive(Realtime());
    // Our player has chosen another drawing than the one that the room was created with.
    MultiplayerLobbyPayload withAnotherDrawing = Payload();
    withAnotherDrawing.EntryPayload.drawingConfig =
        Get<IDrawingDataService>().GetMultiplayerDrawingById("DragonFamily");
    Enter(withAnotherDrawing);

    int version = 0;
    tom->service.PublishOrderPartAssignmentFallback(version);
    tom->service.SetRoomGo(true);
    ASSERT_TRUE(GoesToTheMatch());
    EXPECT_EQ(Session()->DrawingId, kDrawing);
    EXPECT_EQ(Session()->LocalPartIndex, 0);  // the third player, of two parts

    Play("wait BackButton 10");
    // With the line gone, the match falls back to the lobby, which still shows the room's drawing.
    // The player's own choice returns with the leaving.
    Network().state = NetworkState::Off;
    Play(R"(expect StartButtonLabel text "Reconnect" within 30
            expect DrawingTitleText text "Water and Fire"
            tap LeaveButton
            wait CreateRoomButton
            expect DrawingTitleText text "Dragon Family")");
}

TEST_F(LobbyTest, WhoLeavesDuringTheStartCallsItOff) {
    Gather({&Realtime(), &tom->service, &zoe->service});
    GetReady(*tom);
    GetReady(*zoe);
    Play("tap StartButton");
    Expect("Starting...", "Starting...");
    zoe->service.LeaveRoom();
    // Seven seconds outlast the five after which parts go by order, so a start that merely went on
    // without Zoe would show here.
    EXPECT_FALSE(GoesToTheMatch(7));
    Expect("Start", "Opponent left. Waiting for players...");
}

TEST_F(LobbyTest, WhenTheMasterLeavesDuringTheStartTheNextOneCanStart) {
    // Zoe creates the room and is its master. Our game comes second and takes over when she goes.
    Gather({&zoe->service, &Realtime(), &tom->service});
    AcknowledgeParts(*tom);
    GetReady(*tom);
    GetReady(*zoe);
    Play("tap StartButton");
    Expect("Starting...", "Starting...");
    zoe->service.LeaveRoom();
    Expect("Start", "Opponent left. Waiting for players...");
    // One tap is enough, since Tom's ready mark still stands and only our own was taken back.
    Play("tap StartButton");
    EXPECT_TRUE(GoesToTheMatch());
}

TEST_F(LobbyTest, WhoDealsThePartsWithoutEndGetsFewAnswers) {
    Gather({&tom->service, &Realtime(), &zoe->service});
    int answers = 0;
    // Counts each change of our player's properties that reaches Tom.
    tom->client.PlayerPropertiesChanged.Subscribe(
        this, [&](const RealtimePlayer& player) { answers += player.Number == Realtime().LocalPlayer().Number; });
    for (int version = 1; version <= 300; ++version) {
        zoe->client.SetRoomProperties({{RoomKeys::PartMode, "random"}, {RoomKeys::PartVersion, version}});
        // The 300 versions come in 20 bursts of 15 with 0.05 seconds after each, so all of them
        // fall within one second.
        if (version % 15 == 0) game->loop.StepFor(0.05);
    }
    Settle();
    EXPECT_THAT(answers, AllOf(Ge(1), Le(12)));
    // Versions in between may go unanswered, but the last one may not.
    EXPECT_EQ(Get<RoomClient>().LocalPlayer().CustomProperties.at("pAck"), RoomValue(300));
}

TEST_F(LobbyTest, AStartThatTheServiceRefusesGivesTheButtonBack) {
    Gather({&Realtime(), &tom->service});
    AcknowledgeParts(*tom);
    tom->client.SetLocalProperties(
        {{PlayerKeys::Ready, "yes"}, {PlayerKeys::ReadyLong, true}});  // good for the lobby only
    Play("tap StartButton\nsleep 2");
    // The stage falls back from Starting to NotReady, so the player can tap again.
    Expect("Start", "Connection was interrupted. Please try again.");
}

TEST_F(LobbyTest, AloneInAStartedRoomOneOpensItAgain) {
    Arrive(Realtime(), true);
    // The room counts as started although nobody else is there.
    Realtime().SetRoomGo(true);
    Settle();
    Enter(Payload());
    Expect("Waiting...", "Need 2 players to start");
    Arrive(tom->service);
    // If the start still stood, the button would say "Join" here.
    Expect("Start", "Press Start to ready");
}

// --- the way back ----------------------------------------------------------------------------------------------------

TEST_F(LobbyTest, WhoDropsOutOfAMatchComesBackToTheSamePart) {
    Gather({&tom->service, &Realtime(), &zoe->service});
    tom->service.SetRoomGo(true);
    ASSERT_TRUE(GoesToTheMatch());
    const RealtimeLobbyRecoverySession before = *Session();
    ASSERT_EQ(before.LocalPartIndex, 1);

    Get<RoomClient>().Disconnect();
    Get<StateMachine>().Enter<MainMenuState>();  // so that the lobby is told no more than this
    Settle();
    // Filled by hand with what a broken match leaves behind. The payload below has no room name,
    // so "Tigers" can only come from this session.
    Get<RealtimeLobbyRecoveryCache>().Save(before);
    Get<RealtimeProgressRecoveryCache>().Ticket = before.Ticket;
    Enter({.EntryPayload = *before.EntryPayload, .IsRecovery = true});
    Expect("Reconnect", "Connection was interrupted. Tap Reconnect to return.");
    Play("expect RoomNameText text \"Tigers\"");
    EXPECT_THAT(Get<KnownRoom>().Players(), SizeIs(3));
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch(5));
    // Back in the room one is a new actor but keeps the old number. The actors are now 1, 3 and 4,
    // which puts ours at place 2, and with two parts the order would give 2 mod 2 = 0. The part
    // therefore has to come from the earlier seat.
    EXPECT_EQ(Realtime().LocalActorNumber(), 4);
    EXPECT_EQ(Realtime().LocalPlayer().Number, 2);
    EXPECT_EQ(Session()->LocalPartIndex, 1);  // by order it would be 0 now
}

TEST_F(LobbyTest, AStartIntoADeadLineWasNone) {
    Gather({&Realtime(), &tom->service});
    AcknowledgeParts(*tom);
    GetReady(*tom);
    // Unlike Off, this lets our game carry on into the match, though nothing of its start reaches
    // the room.
    Network().state = NetworkState::Silent;
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch(6));
    // Drawn in a match that exists for our game alone. The last check looks for this stroke.
    Realtime().SendFinalStroke(NumberedStroke(1));
    Play("expect StartButtonLabel text \"Reconnect\" within 30\nsleep 14");  // until nothing of it can arrive any more
    Network().state = NetworkState::On;
    Play("tap StartButton");
    // Go did not arrive, so for the others the room is a lobby still.
    Expect("Start", "Press Start to ready", 5);

    tom->service.SetRoomGo(true);
    Expect("Join", "Match in progress");
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch());
    // The match that really starts must be empty, without the stroke from the one before.
    EXPECT_THAT(Realtime().BuildDrawingSnapshot().strokes, IsEmpty());
}

// The room's part map, and the part for who was actor 2 of three. By order the others have the first two.
struct LobbyTestStartedMeanwhile : LobbyTest, WithParamInterface<std::pair<std::string, int>> {};
// The first map uses parts 2, 3 and 0, and the second 2 and 0, so 1 is the lowest that no entry
// names. By order the two others sit at places 0 and 1, and the next part is 2.
INSTANTIATE_TEST_SUITE_P(Maps, LobbyTestStartedMeanwhile,
                         Values(std::pair("1:2;2:3;3:0", 1), std::pair("1:2;3:0", 1), std::pair("", 2)));

TEST_P(LobbyTestStartedMeanwhile, WhoMissedTheStartTakesNobodyElsesPart) {
    const auto& [map, part] = GetParam();
    drawing = "DragonFamily";
    Gather({&tom->service, &Realtime(), &zoe->service});
    LoseConnection();
    // The start happens while our game is away, so it was not told which part it should have.
    StartWithParts(map);
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch(5));
    EXPECT_EQ(Session()->LocalPartIndex, part);
}

TEST_F(LobbyTest, WhoMissedTheStartDrawsThePartOfWhoseSeatTheyGet) {
    drawing = "IceCreamTower";
    seats = 3;
    Gather({&tom->service, &Realtime(), &zoe->service});
    LoseConnection();
    RoomPlayer ben(server, "Ben");
    // Takes the seat that our game has lost and becomes actor 4.
    Arrive(ben.service);
    // Tom has part 1, Zoe 2 and Ben 0, so none of the three is left over.
    StartWithParts("1:1;3:2;4:0");
    zoe->network.state = NetworkState::Off;
    Settle();
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch(5));
    // Zoe's seat is the one that came free, and her part was 2.
    EXPECT_EQ(Session()->LocalPartIndex, 2);
}

TEST_F(LobbyTest, TwoWhoMissedTheStartGetTwoParts) {
    drawing = "DragonFamily";
    Gather({&tom->service, &zoe->service, &Realtime()});
    RoomPlayer ben(server, "Ben");
    Arrive(ben.service);
    LoseConnection();
    zoe->network.state = NetworkState::Off;
    Settle();
    // Tom is actor 1, Zoe 2, our game 3 and Ben 4. Our game has no entry, because it was gone
    // before the start.
    StartWithParts("1:2;2:1;4:0");  // she had hers already when she went
    zoe->network.state = NetworkState::On;
    zoe->service.JoinStartedRoom(kRoom, kPassword, zoe->service.Ticket());
    Settle();
    Play("tap StartButton");
    ASSERT_TRUE(GoesToTheMatch(5));
    // Zoe has come back for part 1, while 2 and 0 belong to Tom and Ben. Of the four parts 3
    // remains, and taking hers would leave two players on one part.
    EXPECT_EQ(Session()->LocalPartIndex, 3);
}

TEST_F(LobbyTest, AFullRoomIsToldAtOnce) {
    seats = 2;
    Gather({&tom->service, &Realtime()});
    LoseConnection();
    Settle();
    Arrive(zoe->service);  // a lobby keeps no seat free
    Play("tap StartButton");
    // Three seconds are far less than an unanswered attempt may take, so the refusal itself must
    // end this one.
    Expect("Reconnect", "Room not found. Try using the invite link/code.", 3);
    zoe->service.LeaveRoom();
    Play("tap StartButton");
    Expect("Start", "Press Start to ready", 3);
}

TEST_F(LobbyTest, ReconnectWorksAfterADropWhileTheSceneLoaded) {
    Arrive(tom->service, true);
    Arrive(Realtime());
    // Entered directly and not through the helper, which would wait until the lobby is up. The
    // connection has to break while the scene still loads.
    Get<StateMachine>().Enter<Lobby>(Payload());
    Get<RoomClient>().Disconnect();
    Play("sleep 1\nexpect StartButtonLabel text \"Reconnect\"");
    // Both were remembered although this lobby had no time to show them live.
    EXPECT_THAT(Get<KnownRoom>().Players(), SizeIs(2));
    Play("tap StartButton");
    Expect("Start", "Press Start to ready", 5);
}

TEST_F(LobbyTest, BackInALobbyOneJoinsItsMatchOnlyByChoice) {
    Gather({&tom->service, &Realtime()});
    LoseConnection();
    Play("tap StartButton");
    Expect("Start", "Press Start to ready", 5);
    tom->service.SetRoomGo(true);
    // A guest who has been there all along is taken into the match by Go. After a reconnect the
    // lobby offers a button instead.
    Expect("Join", "Match in progress");
    Play("tap StartButton");
    EXPECT_TRUE(GoesToTheMatch());
}

TEST_F(LobbyTest, AnAttemptThatLeadsNowhereEndsAndCanBeMadeAgain) {
    Gather({&tom->service, &Realtime()});
    LoseConnection();
    // The attempt gets neither a yes nor a no, so a time limit has to end it.
    Network().state = NetworkState::Silent;
    Play("tap StartButton");
    Expect("Reconnect", "Reconnecting…");
    Play("expect StartButton enabled within 13");

    Network().state = NetworkState::On;
    Get<KnownRoom>().Facts.Ticket.clear();  // which needs no password
    Get<KnownRoom>().Facts.Password = "wrong";
    Play("tap StartButton");
    Expect("Reconnect", "Connection was interrupted. Please try again.", 11);
    // A wrong password is tried once. Asking again within the same attempt would give the same
    // answer.
    EXPECT_EQ(log.Count("Wrong message: Wrong password"), 1);

    Get<KnownRoom>().Facts.Password = kPassword;
    Play("tap StartButton");
    Expect("Start", "Press Start to ready", 5);
}

struct LobbyTestAfterFrames : LobbyTest, WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Frames, LobbyTestAfterFrames, Values(0, 7, 10));  // connecting, in the lobby, knocking

TEST_P(LobbyTestAfterFrames, WhoCancelsAReconnectIsNotPulledBackIn) {
    Gather({&tom->service, &Realtime()});
    LoseConnection();
    // Raised on the widget itself, because the number of frames until the cancel matters and a
    // script could take some of its own.
    Widget<Button>("StartButton").Clicked.Raise();
    for (int i = 0; i < GetParam(); ++i) game->loop.Step(1 / 60.0);
    Widget<Button>("CancelButton").Clicked.Raise();
    // Longer than the 13 seconds that an attempt may last, so one that was still alive would have
    // shown itself.
    game->loop.StepFor(15);
    EXPECT_TRUE(IsIn<MultiplayerCreateOrJoinRoomState>());
    // Tom is alone, so our game has not slipped back into his room behind the screen.
    EXPECT_EQ(tom->service.CurrentRoom()->PlayerCount(), 1);
    EXPECT_FALSE(Session());
    // The abandoned attempt must not get in the way of a new room either.
    Play("expect StatusText hidden\ntap CreateRoomButton\nexpect StartButtonLabel text \"Waiting...\" within 10");
}

TEST_F(LobbyTest, WhoFollowsALinkLeavesTheRoom) {
    zoe->service.CreateRoom("Owls", 2, "", true, kDrawing, true);
    Gather({&tom->service, &Realtime()});
    Play("link " + Get<InviteLinks>().Room(zoe->invite, "", kDrawing));
    Play("expect RoomNameText text \"Owls\" within 5");
    // Our game has gone from Tom's room and is not in two at once.
    EXPECT_EQ(tom->service.CurrentRoom()->PlayerCount(), 1);

    Play("link " + Get<FriendInviteLinkBuilder>().Build("JQ-AB12CD") + "\nsleep 2");
    // A friend's link takes one out of the room as well, and Zoe is alone again.
    EXPECT_EQ(zoe->service.CurrentRoom()->PlayerCount(), 1);
}

TEST_F(LobbyTest, NothingOfAnEarlierRoomReachesANewOne) {
    // Even of the same name.
    Get<RealtimeLobbyRecoveryCache>().Save({.EntryPayload = MultiplayerEntryPayload(),
                                            .RoomName = kRoom,
                                            .Password = "old-secret",
                                            .ForceSameDrawing = true,
                                            .CachedPlayers = {{1, "Old"}, {2, "Older"}}});
    Get<RealtimeProgressRecoveryCache>().Store(1, "uid:Tom", 0.6f);
    password = "";
    Gather({&Realtime()});
    // The room is public, so the password in the link is empty. A saved one that crept in would
    // stand between "pwd=" and "&did".
    Play("expect PasswordText text \"Public\"\ntap ShareButton\nexpect clipboard contains \"&pwd=&did=WaterAndFire\"");
    EXPECT_FALSE(Get<KnownRoom>().Facts.ForceSameDrawing);
    // The saved session names two players, so a single one shows that none of them was taken over.
    EXPECT_THAT(Get<KnownRoom>().Players(), SizeIs(1));
    EXPECT_FALSE(Get<RealtimeProgressRecoveryCache>().TryGet(1, "uid:Tom"));
}

TEST_F(LobbyTest, WithoutAnInviteCodeThereIsNothingToShareUntilItComes) {
    Arrive(Realtime(), true);
    MultiplayerLobbyPayload payload = Payload();
    // Taken out of the payload and kept, to be delivered later as the service would.
    const std::string code = std::exchange(payload.InviteCode, "");
    Enter(payload);
    Play("expect ShareButton hidden\nexpect InviteFriendButton hidden");
    Realtime().OnInviteReady.Raise(code);
    // %7C is the encoded form of the bar on both sides of the room's name in the code.
    Play("tap ShareButton\nexpect clipboard contains \"%7CTigers%7C\"");
}

TEST(RememberedPlayersTest, AreTidiedAndDwindleOnlyWhenTheyMay) {
    const auto is = [](int actor, const char* name, bool isLocal) { return FieldsAre(actor, name, isLocal); };
    RememberedPlayers players;
    // Actor 0 is dropped, of the two with number 3 the first one stays, and the result is sorted
    // by number.
    players.Remember({{3, "Zoe"}, {0, "Nobody"}, {1, "Mia", true}, {3, "Twin"}}, false);
    // The list may shrink here, but nothing valid is in it, and an empty result does not wipe out
    // what is known.
    players.Remember({{-1, "Nobody"}}, true);
    EXPECT_THAT(players.All(), ElementsAre(is(1, "Mia", true), is(3, "Zoe", false)));
    // Mia is missing but may not be dropped yet. The local mark still moves, so that two players
    // do not carry it.
    players.Remember({{3, "Zoe", true}}, false);
    EXPECT_THAT(players.All(), ElementsAre(is(1, "Mia", false), is(3, "Zoe", true)));
    // The same list again, now with leave to shrink, and Mia goes.
    players.Remember({{3, "Zoe", true}}, true);
    EXPECT_THAT(players.All(), ElementsAre(is(3, "Zoe", true)));
}

}  // namespace
}  // namespace quenrel

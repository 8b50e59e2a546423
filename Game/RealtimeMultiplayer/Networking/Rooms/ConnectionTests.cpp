// Regions in two servers, and servers that are gone or silent.
#include "Engine/Base/Time.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

// Leads to the server that an address names. What comes back may take its time.
struct TwoWays : INetwork {
    TwoWays(LocalServer& euServer, LocalServer& usServer) : eu(euServer), us(usServer) {}

    // Plain requests all go to eu, whichever region is wanted; only Connect tells the two servers
    // apart.
    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override { return eu.Send(request, giveUp); }
    std::unique_ptr<ILine> Connect(std::string url, Listener listener) override {
        const bool isUs = url.starts_with("ws://us.test/");
        // The lag is taken when the line is opened, so a later change applies to new lines only.
        return (isUs ? us : eu).Connect(url, [listener, lag = isUs ? usLag : euLag](LineEvent event) {
            Scheduler::PostAt(Time::RealNow() + lag, [=] { listener(event); });
        });
    }

    TestNetwork eu, us;
    double euLag = 0, usLag = 0;
};

class ConnectionTest : public TestRoom {
protected:
    template <class Work>
    static double SecondsFor(Work work) {
        const double start = Time::RealNow();
        work();
        return Time::RealNow() - start;
    }
};

class RegionsTest : public ConnectionTest {
protected:
    RegionsTest() {
        // This address begins as TwoWays expects, so choosing us from the list leads to usServer.
        server.options.regions = {{"eu", ""}, {"us", "ws://us.test/v1/rooms/us"}};
        usServer.options.regions = {{"us", ""}};
    }

    TestServer usServer;
    // The order of these members matters: ways refers to both servers and the players are given
    // ways, so it has to be built after the former and outlive the latter.
    TwoWays ways{server, usServer};
    RoomPlayer ben{server, "Ben", &ways}, eva{server, "Eva", &ways};
};

TEST_F(RegionsTest, TheQuickerOneIsTheBest) {
    ways.euLag = 0.15;
    EXPECT_THAT(Await(ben.service.WaitForRegionsAsync(5, {})), ElementsAre("eu", "us"));
    EXPECT_EQ(Await(ben.service.PingFreshBestRegionAsync(5, {})), "us");
    EXPECT_EQ(Await(ben.service.WaitForConnectedRegionAsync(5, {})), "us");
    std::swap(ways.euLag, ways.usLag);
    // The lags have been swapped, but this still gives the earlier finding. Only the fresh ping
    // measures again and finds eu quicker.
    EXPECT_EQ(Await(ben.service.WaitForBestRegionAsync(5, {})), "us");
    EXPECT_EQ(Await(ben.service.PingFreshBestRegionAsync(5, {})), "eu");
    EXPECT_EQ(ben.service.GetBestRegion(), "eu");
    // Measuring eu as the best doesn't move him there.
    EXPECT_EQ(ben.service.CurrentRegionShort(), "us");
}

TEST_F(RegionsTest, AnInviteCodeLeadsAcrossWithoutADisconnectToBeSeen) {
    // Spaces, capitals and the ending after the slash don't matter: this names us.
    ASSERT_TRUE(Await(ben.service.SwitchRegionAsync(" US/* ")));
    Gather({&ben});
    ASSERT_TRUE(Await(eva.service.SwitchRegionAsync("eu")));
    Gather({&eva});  // the same name, and another room
    eva.service.JoinRoomByInvite(ben.invite, kPassword);
    loop.StepFor(3);
    // No "disconnected" may stand between the two, although her connection went from one server to
    // the other.
    EXPECT_THAT(eva.news, ElementsAre("left", "joined"));
    EXPECT_EQ(ben.service.CurrentRoom()->PlayerCount(), 2);
    // Asking for the region she is already in succeeds and leaves her in the room.
    EXPECT_TRUE(Await(eva.service.SwitchRegionAsync("us")));
    EXPECT_TRUE(eva.client.InRoom());
}

TEST_F(RegionsTest, ADeadOneFailsFastAndHoldsUpNoOther) {
    usServer.Stop();
    EXPECT_LT(SecondsFor([&] { EXPECT_FALSE(Await(ben.service.SwitchRegionAsync("us"))); }), 1.5);
    // A stopped server is noticed at once, but a silent one only by waiting, hence the longer
    // limit.
    ways.us.state = NetworkState::Silent;
    EXPECT_LT(SecondsFor([&] { EXPECT_FALSE(Await(ben.service.SwitchRegionAsync("us"))); }), 5.5);
    EXPECT_THAT(ben.news, IsEmpty());
    EXPECT_LT(SecondsFor([&] { EXPECT_EQ(Await(eva.service.WaitForConnectedRegionAsync(9, {})), "eu"); }), 1);
}

TEST_F(RegionsTest, OneThatIsNotListedIsNeverAskedAndNotTriedAgain) {
    EXPECT_FALSE(Await(ben.service.SwitchRegionAsync("jp")));
    EXPECT_THAT(ways.eu.asked, Each(Not(HasSubstr("/v1/rooms"))));
    EXPECT_NE(Await(ben.service.WaitForConnectedRegionAsync(1, {})), "");
    EXPECT_THAT(ben.news, IsEmpty());
}

TEST_F(RegionsTest, OnlyRoomsAreEverCalled) {
    server.options.regions = {{"eu", ""}};
    for (const char* url : {"ws://router.home/reboot", "ws://router.home/reboot?/v1/rooms/us", "ws://router.home",
                            "ws://router.home/v1/rooms/../../reboot", "http://router.home/v1/rooms/us", "//v1/rooms/us",
                            "/v1/push/next"}) {
        // The list's size makes the names r1 to r7, so an address that was let through would show
        // up among the regions below.
        server.options.regions.push_back({fmt::format("r{}", server.options.regions.size()), url});
    }
    server.options.regions.push_back({"us", "wss://us.example.org:444/v1/rooms/us"});
    EXPECT_THAT(Await(ben.service.WaitForRegionsAsync(5, {})), ElementsAre("eu", "us"));
}

TEST_F(RegionsTest, ASwitchWorksAtEveryStageOfConnecting) {
    using enum ClientState;
    ways.usLag = 0.1;
    for (const ClientState stage : {ConnectingToNameServer, ConnectingToMaster, JoiningLobby, Joining, Disconnecting}) {
        RoomPlayer player(server, "Kim", &ways);
        // These two handlers push the player on through the stages. "Nowhere" is asked for only to
        // reach Joining, and only in eu, so that it isn't asked for again after the switch.
        player.client.ConnectedToMaster.Subscribe(this, [&] { player.client.JoinLobby(); });
        player.client.JoinedLobby.Subscribe(this, [&] {
            if (player.client.CloudRegion() == "eu") player.client.JoinRoom("Nowhere", "");
        });
        player.client.Connect();
        if (stage == Disconnecting) player.client.Disconnect();
        // The switch has to begin in exactly this state, so the loop stops as soon as it is
        // reached.
        ASSERT_TRUE(loop.StepUntil([&] { return player.client.State() == stage; }, 5)) << EnumName(stage);
        EXPECT_TRUE(Await(player.service.SwitchRegionAsync("us"), 3)) << EnumName(stage);
        EXPECT_EQ(player.service.CurrentRegionShort(), "us");
    }
}

TEST_F(RegionsTest, ASwitchThatIsOvertakenOrCancelledGivesUpAndFreesTheGate) {
    ASSERT_TRUE(Await(ben.service.SwitchRegionAsync("eu")));
    const Task<bool> overtaken = ben.service.SwitchRegionAsync("us");
    EXPECT_TRUE(Await(ben.service.SwitchRegionAsync("eu")));
    // The overtaken switch ends with false rather than as cancelled: nobody cancelled it, a later
    // one took its place.
    EXPECT_FALSE(overtaken.Result());

    const CancelSource impatient;
    // Both have the same token, so one cancel has to end the one that is under way as well as the
    // one behind it.
    const Task<bool> holding = ben.service.SwitchRegionAsync("us", impatient.Token());
    const Task<bool> waiting = ben.service.SwitchRegionAsync("us", impatient.Token());
    loop.StepFor(0.2);
    impatient.Cancel();
    loop.Step();
    EXPECT_TRUE(holding.IsCancelled() && waiting.IsCancelled());
    // This could not succeed if a cancelled switch still held the gate.
    EXPECT_TRUE(Await(ben.service.SwitchRegionAsync("us")));
    // Stopping us proves where he is: only a player connected there hears of it.
    usServer.Stop();
    EXPECT_THAT(News(ben), ElementsAre("disconnected: ByServer"));
}

TEST_F(RegionsTest, APlayerMayEndInTheMiddleOfASwitch) {
    // Each round destroys its player two steps later than the one before, after 0 to 22 steps,
    // with two switches begun and neither awaited.
    for (int frames = 0; frames < 12; ++frames) {
        RoomPlayer player(server, "Kim", &ways);
        player.client.Connect();
        RunSafe(player.service.SwitchRegionAsync("us"), "The first");
        RunSafe(player.service.SwitchRegionAsync("eu"), "The second");
        for (int frame = 0; frame < frames * 2; ++frame) loop.Step();
    }
    // Leaves time for unfinished work to come back to a player who is gone, which the log would
    // show.
    loop.StepFor(6);
    EXPECT_EQ(log.Count("missing or destroyed"), 0);
}

TEST_F(ConnectionTest, AServerThatGoesIsOneDisconnectWithItsCause) {
    Gather({&mia, &tom, &zoe});
    mia.network.state = NetworkState::Silent;
    tom.network.state = NetworkState::Off;
    loop.StepFor(30);
    // Only zoe's network still works, so after 30 s the server has missed the other two.
    EXPECT_EQ(zoe.service.CurrentRoom()->PlayerCount(), 1);
    server.Stop();
    loop.StepFor(30);
    // Each has lost the server in another way, and each hears of it once, with its own cause and
    // before "left".
    EXPECT_THAT(mia.news, ElementsAre("disconnected: ServerTimeout", "left"));
    EXPECT_THAT(tom.news, ElementsAre("disconnected: ConnectionLost", "left"));
    EXPECT_THAT(zoe.news, ElementsAre("disconnected: ByServer", "left"));
}

TEST_F(ConnectionTest, AServerThatIsNotThereIsOneDisconnectAndOneFailure) {
    server.Stop();
    tom.network.state = NetworkState::Silent;
    mia.service.CreateRoom(kRoom, 2, "", false, "", false);
    tom.service.JoinRoom(kRoom, "");
    loop.StepFor(30);
    EXPECT_THAT(mia.news,
                ElementsAre("disconnected: ConnectFailed", "create failed: Failed to join lobby before room creation"));
    EXPECT_THAT(tom.news,
                ElementsAre("disconnected: ConnectFailed", "join failed: Failed to join lobby before room join"));
    // Trying again is allowed, but in 30 s it may not grow into a stream of requests.
    EXPECT_LE(mia.network.asked.size(), 11u);
}

TEST_F(ConnectionTest, ARequestWhoseAnswerIsLostFails) {
    mia.service.CreateRoom(kRoom, 2, "", false, "", false);
    // The network falls silent only once the request is on its way. Any earlier, it would fail for
    // want of a lobby instead.
    ASSERT_TRUE(loop.StepUntil([&] { return mia.client.State() == ClientState::Joining; }, 3));
    mia.network.state = NetworkState::Silent;
    EXPECT_THAT(News(mia), ElementsAre("disconnected: ServerTimeout", "create failed: Disconnected before an answer"));
}

TEST_F(ConnectionTest, AMinimisedGameStaysInItsRoom) {
    Gather({&mia, &tom});
    loop.SetPaused(true);
    // 240 steps of 0.25 make a minute of pause, twice the 30 s after which the silent player above
    // was missed.
    for (int frame = 0; frame < 240; ++frame) loop.Step(0.25);
    EXPECT_THAT(mia.news, IsEmpty());
    EXPECT_TRUE(mia.client.InRoom() && tom.client.InRoom());
}

TEST_F(ConnectionTest, ARequestOutlastsAShortOutage) {
    mia.network.state = NetworkState::Off;
    mia.service.CreateRoom(kRoom, 2, "", false, "", false);
    loop.StepFor(4);
    // The room is asked for once, while the network is off. After 4 s it returns, and the same
    // request still has to lead to "joined".
    mia.network.state = NetworkState::On;
    loop.StepFor(2);
    // Taking the news out leaves the list empty for what follows.
    EXPECT_THAT(std::exchange(mia.news, {}), ElementsAre("disconnected: ConnectFailed", "joined"));
    LoseConnection(mia);
}

}  // namespace
}  // namespace quenrel

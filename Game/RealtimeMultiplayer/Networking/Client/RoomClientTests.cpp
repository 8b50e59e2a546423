/*
 * Runs several room clients against one local server and checks what each of them hears, sends and
 * survives. Tap stands between Ben's client and the network, so a test can push frames at him that
 * no server sent, or send raw ones past his client. The tests count on actor numbers following the
 * order of the players in Gather. Frames that a test lets arrive take effect only once loop.Step
 * or Settle runs.
 */
#include <bit>

#include "Engine/Base/Time.h"
#include "Game/Testing/TestRoom.h"

namespace quenrel {
namespace {

using namespace testing;

// Between a client and its network: it sees when frames pass, and can add its own in both directions.
struct Tap : INetwork {
    // Holds a reference, so the tap has to outlive the client's line. Dropping this one leaves the
    // real line in Tap::line alive.
    struct Line : ILine {
        explicit Line(Tap& tap) : tap(tap) {}
        void Send(std::string frame) override {
            tap.sentIn = Time::Frame();
            tap.line->Send(std::move(frame));
        }
        Tap& tap;
    };

    explicit Tap(LocalServer& server) : network(server) {}
    Task<HttpAnswer> Send(HttpRequest request, CancelToken giveUp) override { return network.Send(request, giveUp); }
    // Keeps the listener so that Arrive can speak as the server, and the real line so that tests
    // can send past the client. Another Connect replaces both.
    std::unique_ptr<ILine> Connect(std::string url, Listener listener) override {
        client = listener;
        line = network.Connect(url, listener);
        return std::make_unique<Line>(*this);
    }
    void Arrive(std::string frame) {
        // The task reads `client` when it runs and not when it is posted, so after a reconnect the
        // frame goes to the new listener.
        Scheduler::Post([this, frame] { client({LineEvent::Kind::Frame, frame}); });
    }

    TestNetwork network;
    Listener client;
    std::unique_ptr<ILine> line;
    int64_t sentIn = 0;
};

class RoomClientTest : public TestRoom {
protected:
    void Record(RoomPlayer& player) {
        // Each call becomes sender>receiver:method, so one list serves several recorded players.
        // `arguments` keeps just those of the latest call.
        player.client.CallReceived.Subscribe(this, [this, &player](const RoomCall& call) {
            heard.push_back(call.Sender->NickName + ">" + player.client.LocalPlayer().NickName + ":" + call.Method);
            arguments = call.Arguments;
        });
    }

    // Declared before ben, who gets its address, so that it is built first and destroyed last.
    Tap tap{server};
    RoomPlayer ben{server, "Ben", &tap};
    std::vector<std::string> heard;
    std::vector<RoomValue> arguments;
};

TEST_F(RoomClientTest, CallsReachThoseMeantWithTheirTypes) {
    Gather({&mia, &tom, &zoe});
    for (RoomPlayer* player : {&mia, &tom, &zoe}) Record(*player);
    // Values that could change on their way: 1 must stay apart from 1.0 and from the text "1", and
    // near 1 << 60 a double can't tell neighbouring whole numbers apart.
    const std::vector<RoomValue> sent{1, 1.0, 0.3f, true, "1", "\"ä\n\U0001F42F", int64_t{1} << 60, {}};
    tom.client.CallOthers("all", sent);
    tom.client.CallMaster("master", sent);
    // 17'000 characters alone exceed ClientFrames::kLargest, which is 16384 bytes. The call has to
    // be refused without harm to the connection, as the next one must still arrive.
    EXPECT_FALSE(tom.client.CallOthers("huge", {std::string(17'000, 'x')}));
    tom.client.CallPlayer(3, "one", sent);
    tom.service.LeaveRoom();
    EXPECT_FALSE(tom.client.CallOthers("late", sent));
    Settle();
    EXPECT_THAT(heard, UnorderedElementsAre("Tom>Mia:all", "Tom>Zoe:all", "Tom>Mia:master", "Tom>Zoe:one"));
    EXPECT_EQ(arguments, sent);
}

TEST_F(RoomClientTest, ACallWaitsForNoFrameOnItsWayOutAndForOneOnItsWayIn) {
    Gather({&mia, &ben});
    Record(ben);
    // No loop step lies between this call and the check, so the frame must leave within CallOthers
    // itself. The one coming in gets a single step.
    ben.client.CallOthers("out", {});
    EXPECT_EQ(tap.sentIn, Time::Frame());
    tap.Arrive(R"({"type": "call", "from": 1, "method": "in", "args": []})");
    loop.Step();
    EXPECT_THAT(heard, ElementsAre("Mia>Ben:in"));
}

TEST_F(RoomClientTest, AFloodOfCallsIsSpreadOverFramesInItsOrder) {
    Gather({&mia, &ben});
    Record(ben);
    std::vector<std::string> sent;
    for (int i = 0; i < 3000; ++i) {
        tap.Arrive(fmt::format(R"({{"type": "call", "from": 1, "method": "{}", "args": []}})", i));
        sent.push_back(fmt::format("Mia>Ben:{}", i));
    }
    // Each round must bring at least one call, or the test stops instead of looping for ever. With
    // at most 500 a round, 3000 calls need six steps or more.
    for (size_t before = 0; before < sent.size(); before = heard.size()) {
        loop.Step();
        ASSERT_GT(heard.size(), before);
        ASSERT_LE(heard.size(), before + 500);
    }
    EXPECT_EQ(heard, sent);
}

TEST_F(RoomClientTest, MoreThanTheGameHasTimeForEndsTheConnection) {
    Gather({&ben});
    const auto arrive = [this](int megabytes) {
        // Blanks swell a short frame to a little over 1 MiB without changing what it says.
        for (int i = 0; i < megabytes; ++i) tap.Arrive(R"({"type": "rooms", "rooms": []})" + std::string(1 << 20, ' '));
    };
    arrive(12);
    Settle();
    EXPECT_THAT(ben.news, IsEmpty());
    arrive(24);
    EXPECT_THAT(News(ben), ElementsAre("disconnected: ConnectionLost", "left"));
}

TEST_F(RoomClientTest, ARoomThatGrowsWithoutEndIsLeft) {
    Gather({&ben, &mia});
    // These are fmt patterns, so doubled braces stand for single ones. Counting from 100 makes
    // each actor, seat or key a new one, so nothing is replaced and 100 texts of 16 KiB add up to
    // 1600 KiB.
    for (const char* growing : {R"({{"type": "entered", "player": {{"actor": {0}, "seat": {0}, "name": "{1}"}}}})",
                                R"({{"type": "player", "actor": 2, "props": {{"{0}": "{1}"}}}})",
                                R"({{"type": "room", "props": {{"{0}": "{1}"}}}})"}) {
        for (int i = 100; i < 200; ++i) {
            tap.Arrive(fmt::format(fmt::runtime(growing), i, std::string(16 << 10, 'x')));
        }
        EXPECT_THAT(News(ben), ElementsAre("disconnected: ByServer", "left")) << growing;
        ComeBack(ben);
    }
}

TEST_F(RoomClientTest, OwnWritesShowAtOnceAndAllEndWithTheSameValue) {
    Gather({&mia, &tom});
    int changes = 0;
    mia.client.RoomPropertiesChanged.Subscribe(this, [&](auto&) { ++changes; });
    mia.client.SetRoomProperties({{"pVer", 1}});
    tom.client.SetRoomProperties({{"pVer", 2}});
    EXPECT_EQ(mia.client.CurrentRoom()->CustomProperties.at("pVer"), RoomValue(1));
    // Mia's value shows before the server has answered, but the event waits for Settle and then
    // comes once for each of the two writes. Which value wins is left open.
    EXPECT_EQ(changes, 0);
    Settle();
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(mia.client.CurrentRoom()->CustomProperties, tom.client.CurrentRoom()->CustomProperties);
}

TEST_F(RoomClientTest, OddPropertiesOfOneMemberLockNobodyOut) {
    Gather({&ben});
    const std::string odd = R"({"a": [{"b": 1e300}], "c": null, "d": "\u0000", "e": 99999999999999999999, "f": 7})";
    // Sent past Ben's client. ReadValue has no form for the list under "a" and makes it empty,
    // while "f" beside it must keep its 7.
    tap.line->Send(R"({"type": "room", "props": )" + odd + "}");
    tap.line->Send(R"({"type": "player", "props": )" + odd + "}");
    ComeBack(mia);
    const Properties& properties = mia.client.CurrentRoom()->Players.at(1).CustomProperties;
    EXPECT_EQ(properties.at("a"), RoomValue());
    EXPECT_EQ(properties.at("f"), RoomValue(7));
}

// Each fills one of the server's bounds to the brim.
struct Filling {
    const char* name;
    std::string (*props)(size_t count);
    size_t most;  // more than fits
};

class FullRoomTest : public RoomClientTest, public WithParamInterface<Filling> {};

TEST_P(FullRoomTest, CostsNoHonestWriterTheConnection) {
    Gather({&mia});
    mia.service.SetRoomGo(true);
    // Ben looks for the most that the server takes, and is thrown out whenever he tries more.
    for (size_t count = 0, step = std::bit_floor(GetParam().most); step > 0; step /= 2) {
        // The step halves each round, which finds the largest count that fits. If that were 63
        // keys, 64 would fail, and 32, 48, 56, 60, 62 and 63 would be taken.
        if (!ben.client.InRoom()) ComeBack(ben);
        tap.line->Send(R"({"type":"room","props":{)" + GetParam().props(count + step) + "}}");
        Settle();
        if (ben.client.InRoom()) count += step;
        ben.news.clear();
    }
    ComeBack(tom);  // Mia has seen it grow, Tom finds it full
    for (RoomPlayer* player : {&mia, &tom}) {
        // "pVer" is a new key and false is a byte longer than true, so a full room has no space
        // for this write. Setting "go" to true again needs no more bytes than it has.
        EXPECT_FALSE(player->client.SetRoomProperties({{"go", false}, {"pVer", 1}}));
        EXPECT_TRUE(player->client.SetRoomProperties({{"go", true}}));
        Settle();
        ASSERT_THAT(player->news, IsEmpty());
        EXPECT_FALSE(player->client.CurrentRoom()->CustomProperties.contains("pVer"));
    }
}

INSTANTIATE_TEST_SUITE_P(
    Bounds, FullRoomTest,
    Values(Filling{"Bytes", [](size_t count) { return R"("x":[)" + std::string(count, ' ') + "]"; }, 16 << 10},
           Filling{"Listed", [](size_t count) { return R"("host":")" + std::string(count, 'x') + '"'; }, 1 << 10},
           Filling{"Keys",
                   [](size_t count) {
                       // The first key stands outside the loop so that commas fall only between
                       // keys. `count` is at least 1, because the search runs only while its step
                       // is above 0.
                       std::string props = R"("0":0)";
                       for (size_t key = 1; key < count; ++key) props += fmt::format(R"(,"{}":0)", key);
                       return props;
                   },
                   64}),
    [](const auto& info) { return info.param.name; });

TEST_F(RoomClientTest, FramesThatMakeNoSenseChangeNothing) {
    Gather({&mia, &ben});
    Record(ben);
    // Ben is actor 2, so one of these tells him of his own going, and two name an actor 9 who
    // isn't there. Others aren't objects or lack the members that their type needs.
    for (const char* frame :
         {"", "[]", R"({"type": 1})", R"({"type": "call", "from": 9, "method": "x", "args": []})",
          R"({"type": "gone", "actor": 2, "master": 1})", R"({"type": "player", "actor": 9})", R"({"type": "entered"})",
          R"({"type": "left"})", R"({"type": "joined"})", R"({"type": "welcome"})", R"({"type": "new"})"}) {
        tap.Arrive(frame);
    }
    Settle();
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(ben.news, IsEmpty());
    EXPECT_EQ(ben.client.CurrentRoom()->PlayerCount(), 2);
}

}  // namespace
}  // namespace quenrel

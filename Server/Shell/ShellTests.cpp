/*
 * Drives a whole Shell through sockets, from requests cut at odd places to bounds, time limits,
 * full rooms and spoiled bytes. Start puts up a shell whose handler echoes the request, Player
 * opens a connection that has been welcomed, and Gather fills a room with such players. The tests
 * write bytes as clients and compare what comes back, moving the clock by hand where time matters.
 * Start hands over the handler and the options, so a test that changes them must call it again.
 */
#include "Server/Shell/Shell.h"

#include <gmock/gmock.h>

#include <future>

#include "Engine/Data/TemporaryFolder.h"
#include "Server/Api/Api.h"
#include "Server/Rooms/MutationTests.h"
#include "Server/Shell/ClientTests.h"

namespace quenrel::server {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

const std::string kPing = R"({"type":"ping","id":1})", kPong = R"({"type":"pong","id":1})";
const std::string kUpload = "/v0/b/quenrel/o?name=a.json";

// Both arguments go into the JSON as they are, which is why the default for to brings its own
// quotes.
std::string Call(std::string_view args, std::string_view to = R"("others")") {
    return Masked(fmt::format(R"({{"type":"call","to":{},"method":"M","args":[{}]}})", to, args));
}

// The real shell on loopback, on a clock that stands still until a test moves it.
struct ShellTest : testing::Test {
    void Start(ShellOptions options = {}) {
        shell.reset();
        // Port 0 lets the system pick a free port, which has to be read before the listener is
        // moved away.
        Listener listener("127.0.0.1", 0);
        port = listener.Port();
        options.fewForALoop = 1;  // the members of a room on different threads
        options.clock = [this] { return now.load(); };
        shell.emplace(std::move(listener), Backend{handle, [] {}}, options);
    }
    void SetUp() override { Start(); }

    Client Player() {
        Client player(port);
        EXPECT_EQ(player.Ask(Upgrade()), "101 ");
        // The welcome is taken here, so that the next Hear of a test gets what the test itself has
        // caused.
        EXPECT_THAT(player.Hear(), HasSubstr("welcome"));
        return player;
    }
    std::vector<Client> Gather(const std::string& room, size_t count) {
        std::vector<Client> members;
        while (members.size() < count) {
            // The first player creates the room and the others join it. They are numbered from 1
            // in this order, so members[2] is actor 3 in the frames. Each earlier member's news of
            // a newcomer is read here, or it would turn up in the middle of a test.
            Client player = Player();
            EXPECT_THAT(player.Say(fmt::format(R"({{"type":"{}","name":"{}","maxPlayers":4,"player":{{}}}})",
                                               members.empty() ? "create" : "join", room)),
                        HasSubstr("joined"));
            for (Client& member : members) EXPECT_THAT(member.Hear(), HasSubstr("entered"));
            members.push_back(std::move(player));
        }
        return members;
    }

    std::atomic<UnixMillis> now = 1'000'000;
    decltype(Backend::handle) handle = [](const Request& request, Reply reply) {
        if (request.target == "/large") return reply({.body = std::string(8 << 20, 'x')});
        if (request.target == "/who") {
            return reply({.body = request.address + request.authorization + request.deviceToken + request.languages,
                          .headers = {{"Cache-Control", "no-store"}}});
        }
        // A body of 20 bytes or more is echoed as three dots, which keeps the answers to big
        // requests short.
        reply({.body = request.target + (request.body.size() < 20 ? request.body : "...")});
    };
    uint16_t port = 0;
    // Declared last and so destroyed first: its threads still read now through the clock.
    std::optional<Shell> shell;
};

TEST_F(ShellTest, AnswersInOrderHoweverTheBytesAreCut) {
    // Five requests follow each other on one connection. The chunked one brings 2 bytes and then 3
    // with an extension, which must come back joined and without it, as /cabcde.
    const std::string requests = Get("/a?b") + Post("/b", "body") + kChunked + "2\r\nab\r\n3;x=y\r\ncde\r\n0\r\n\r\n" +
                                 Get("/large") + Get("/d");
    for (const size_t piece : {size_t{1}, size_t{7}, requests.size()}) {
        Client client(port);
        for (size_t at = 0; at < requests.size(); at += piece) client.Write(requests.substr(at, piece));
        // The answers are still owed after the client has ended its side, and nothing may follow
        // the last of them.
        client.SayNoMore();
        for (const char* answer : {"200 /a?b", "200 /bbody", "200 /cabcde"}) EXPECT_EQ(client.Answer(), answer);
        // Four characters for the status and its space, then the 8 MiB body.
        EXPECT_EQ(client.Answer().size(), 4u + (8 << 20));
        EXPECT_EQ(client.Answer(), "200 /d");
        EXPECT_EQ(client.Rest(), "");
    }

    Client client(port);
    EXPECT_EQ(client.Ask("POST /e HTTP/1.1\r\nExpect: 100-continue\r\nContent-Length: 2\r\n\r\n"), "100 ");
    EXPECT_EQ(client.Ask("ok"), "200 /eok");
    // The body would be /f, so the length is 2, yet a HEAD gets the headers alone. Under HTTP/1.0
    // the connection then closes.
    client.Write("HEAD /f HTTP/1.0\r\n\r\n");
    EXPECT_THAT(client.Rest(), testing::EndsWith("Content-Length: 2\r\nConnection: close\r\n\r\n"));
}

TEST_F(ShellTest, RefusesWhatIsPastABound) {
    const std::string invalid = R"({"error":{"code":"invalid-argument")";
    // Pads one header until the whole request has exactly the given size: what Get makes with an
    // empty X is subtracted first.
    const auto headersOf = [](size_t size) {
        return Get("/", "X: " + std::string(size - Get("/", "X: \r\n").size(), 'x') + "\r\n");
    };
    // The sizes come in pairs, the last that is accepted and the first that is not: 8,192 bytes of
    // headers, 65,536 of an ordinary body and 1,048,576 of an upload. The chunk of 0x20000
    // announces 131,072 bytes, past the bound for an ordinary body.
    const std::pair<std::string, std::string> cases[] = {
        {headersOf(8192), "200"},
        {headersOf(8193), "400 " + invalid},
        {Post("/", std::string(65'536, 'x')), "200"},
        {Post("/", std::string(65'537, 'x')), "413 " + invalid},
        {Post(kUpload, std::string(1'048'576, 'x')), "200"},
        {Post(kUpload, std::string(1'048'577, 'x')), "413"},
        {kChunked + "20000\r\n" + std::string(0x20000, 'x'), "413"},
        {kChunked + "1;" + std::string(50'000, 'x'), "400"},
        {Post("/", "0\r\n\r\n", "Transfer-Encoding: chunked\r\n"), "400"},
        {Post("/", "ab", "Content-Length: 1\r\n"), "400"},
        {Get("/", "Transfer-Encoding: gzip\r\n"), "400"},
        {"\x16\x03\x01 hello\r\n\r\n", "400"},
        {Get("/v1/rooms/eu"), "400"},
        {Upgrade("/v1/rooms/moon?version=mp-v1"), R"(404 {"error":{"code":"not-found")"},
    };
    for (const auto& [request, answer] : cases) {
        Client client(port);
        EXPECT_THAT(client.Ask(request), StartsWith(answer)) << request.substr(0, 80);
        // A refusal also ends the connection. After a 200 it may stay open, so its end is not
        // waited for.
        if (answer != "200") EXPECT_EQ(client.Rest(), "");
    }
}

TEST_F(ShellTest, BelievesAProxyOnlyWhenToldToAndOnlyItsLastEntry) {
    const auto who = [&](const std::string& headers) { return Client(port).Ask(Get("/who", headers)); };
    // The forwarded address is ignored here and the socket's own is used. A, D and L show that
    // header names are matched whatever their case.
    EXPECT_EQ(who("X-Forwarded-For: 1.1.1.1\r\nauthorization: A\r\nx-device-token: D\r\nAccept-Language: L\r\n"),
              "200 127.0.0.1ADL");
    Start({.behindProxy = true});
    // The nearest proxy adds its entry at the end, while those before it may be the client's own
    // invention.
    EXPECT_EQ(who("X-Forwarded-For: 1.1.1.1\r\nX-Forwarded-For: 2.2.2.2, 3.3.3.3\r\n"), "200 3.3.3.3");
    EXPECT_EQ(who("X-Forwarded-For: ::ffff:4.4.4.4\r\n"), "200 4.4.4.4");
    // An IPv6 address is cut to its first 64 bits, so one network can't pass for many addresses.
    EXPECT_EQ(who("X-Forwarded-For: 2001:db8:1:2:3:4:5:6\r\n"), "200 2001:db8:1:2::");
    // An entry that is no address falls back to the socket's.
    EXPECT_EQ(who("X-Forwarded-For: whoever\r\n"), "200 127.0.0.1");
    // A header that comes after the chunks, as a trailer, no longer changes the address.
    EXPECT_EQ(who("X-Forwarded-For: 5.5.5.5\r\nTransfer-Encoding: chunked\r\n\r\n0\r\nX-Forwarded-For: 6.6.6.6\r\n"),
              "200 5.5.5.5");
}

TEST_F(ShellTest, TheSlowAndTheIdleAreClosedEachInTheirTime) {
    // The 100 says that the server has begun to count.
    const auto begun = [&](const std::string& target) {
        Client client(port);
        EXPECT_EQ(client.Ask("POST " + target + " HTTP/1.1\r\nExpect: 100-continue\r\nContent-Length: 2\r\n\r\n"),
                  "100 ");
        return client;
    };
    std::vector<Client> mute;
    // Half of them send nothing and half stop within the request line; both must run into the same
    // limit.
    for (int i = 0; i < 200; ++i) mute.emplace_back(port).Write(i % 2 ? "GET / HT" : "");
    // The mute ones get no answer to wait for, so the 100s of these later ones show that the loops
    // have come past them.
    std::vector<Client> slow;
    for (int i = 0; i < 4; ++i) slow.push_back(begun("/"));  // one on every loop, after all the mute ones
    Client quickEnough = begun("/"), upload = begun(kUpload), slowUpload = begun(kUpload);

    now += 9'999;
    // At 9,999 ms one more byte arrives, which must not buy a slow request more time.
    slow[0].Write("x");
    EXPECT_EQ(quickEnough.Ask("ok"), "200 /ok");
    // At 10,000 ms the ordinary requests and the unfinished heads are over, while the uploads go
    // on.
    now += 1;
    for (Client& client : slow) EXPECT_EQ(client.Rest(), "");
    for (Client& client : mute) EXPECT_EQ(client.Rest(), "");
    // At 59,999 ms an upload can still be finished; at 60,000 the other one is closed.
    now += 49'999;
    EXPECT_THAT(upload.Ask("ok"), StartsWith("200"));
    now += 1;
    EXPECT_EQ(slowUpload.Rest(), "");
    // By now 135,000 ms have passed, and the connection that was last answered at 9,999 is closed
    // for being idle.
    now += 75'000;
    EXPECT_EQ(quickEnough.Rest(), "");
}

TEST_F(ShellTest, ACrowdIsTurnedAwayUntilThereIsRoomAgain) {
    // The bound for all connections gives a 503, the one for a single address a 429.
    for (const auto& [options, status] :
         {std::pair{ShellOptions{.mostConnections = 2}, "503"}, std::pair{ShellOptions{.mostOfAnAddress = 2}, "429"}}) {
        Start(options);
        Client first = Player(), second = Player();
        // Nothing is asked, because a connection past the bound is answered at once.
        EXPECT_THAT(Client(port).Answer(), StartsWith(status));
        // The server notices the close in its own time, so the loop below asks again until a place
        // is free.
        first.Close();
        while (Client(port).Ask(Get("/")) != "200 /") std::this_thread::yield();
    }
    Start({.mostUnfinished = 100'000});
    // 200,000 bytes can't fit into 100,000. The small request afterwards shows that the refused
    // one holds nothing back.
    EXPECT_THAT(Client(port).Ask(Post(kUpload, std::string(200'000, 'x'))), StartsWith("503"));
    EXPECT_EQ(Client(port).Ask(Post("/", "small")), "200 /small");
}

TEST_F(ShellTest, UnfinishedUploadsOfOneAddressDoNotKeepOthersOut) {
    Start({.behindProxy = true, .mostUnfinished = 500'000, .mostUnfinishedOfAnAddress = 250'000});
    const auto upload = [](const std::string& from, size_t size) {
        return Post(kUpload, std::string(size, 'x'), "X-Forwarded-For: " + from + "\r\n");
    };
    // 400,000 bytes would fit into the bound for all, but not into the 250,000 of one address.
    EXPECT_THAT(Client(port).Ask(upload("1.1.1.1", 400'000)), StartsWith("503"));
    Client hoarder(port);
    // The hoarder stops at 240,000 bytes, just inside its own bound. With 200,000 from the other
    // address that makes about 440,000, still under the 500,000 for all.
    hoarder.Write(upload("1.1.1.1", 400'000).substr(0, 240'000));
    EXPECT_THAT(Client(port).Ask(upload("2.2.2.2", 200'000)), StartsWith("200"));
}

TEST_F(ShellTest, RoomsGoOnWhileTheApiHangs) {
    std::promise<void> asked, released;
    handle = [&](const Request&, Reply reply) {
        asked.set_value();
        released.get_future().wait();
        reply({});
    };
    Start();
    Client caller(port);
    caller.Write(Get("/"));
    // From here on the handler is known to hang, so what the room does next happens during the
    // hang.
    asked.get_future().wait();
    auto members = Gather("r", 2);
    members[0].Write(Call("1.0"));
    EXPECT_EQ(members[1].Hear(), R"({"type":"call","from":1,"method":"M","args":[1.0]})");
    // The caller is answered after 30 seconds although the handler has not replied; its late reply
    // must then do no harm.
    now += 30'000;
    EXPECT_THAT(caller.Answer(), StartsWith("503"));
    // The handler has to be let go before the shell can end, and the shell has to end before the
    // promises that the handler refers to.
    released.set_value();
    shell.reset();
}

TEST_F(ShellTest, TheApiLearnsThatAnAskerHasHungUp) {
    std::promise<Request> asked;
    // The handler returns without replying, which leaves the request open until the device hangs
    // up.
    handle = [&](const Request& request, Reply) { asked.set_value(request); };
    Start();
    Client device(port);
    device.Write(Get("/v1/push/next"));
    // The flag is shared with the shell, so it still changes after the handler has returned.
    const auto hungUp = asked.get_future().get().hungUp;
    EXPECT_FALSE(*hungUp);
    device.Close();
    while (!*hungUp) std::this_thread::yield();
    shell.reset();
}

TEST_F(ShellTest, SpeaksWebSocket) {
    Client player(port);
    // The first frames come in the same write as the handshake and must not be lost behind it.
    // 0x01 begins a text that is not final, and 0x89 is a ping between its fragments.
    EXPECT_EQ(player.Ask(Upgrade() + Masked(R"({"type":)", 0x01) + Masked("between", 0x89)), "101 ");
    EXPECT_THAT(player.head, HasSubstr("Sec-WebSocket-Accept: s3pPLMBiTxaQ9kYGzzhZRbK+xOo=\r\n"));
    EXPECT_THAT(player.Hear(), HasSubstr("welcome"));
    EXPECT_EQ(player.Hear(), "pong between");
    // An empty fragment and then the last one complete the ping that was begun above. The last is
    // 214 bytes long, so its length takes two more bytes, and these too arrive one by one.
    for (const char byte : Masked("", 0x00) + Masked(R"("ping","id":1})" + std::string(200, ' '), 0x80))
        player.Write({&byte, 1});
    EXPECT_EQ(player.Hear(), kPong);
    // Spaces fill the frame to exactly the largest size, which is still accepted.
    EXPECT_EQ(player.Say(kPing + std::string(kMaxFrameBytes - kPing.size(), ' ')), kPong);

    const std::string half(kMaxFrameBytes / 2, ' ');
    // Masked's second argument is the first byte of the frame: 0x80 for final, 0x40 reserved, the
    // low four bits the opcode. So 0xC1 has a reserved bit set, 0x80 continues a text that was
    // never begun and 0x09 is a ping in fragments. The two halves are one byte too long together,
    // and the last case announces 2^64 - 1 bytes, which must not overflow the check.
    const std::pair<std::string, int> cases[] = {
        {Masked("\x03\xe8", 0x88), 1000},
        {"\x81\x02{}", 1002},
        {Masked(kPing, 0xC1), 1002},
        {Masked(kPing, 0x80), 1002},
        {Masked(kPing, 0x83), 1002},
        {Masked("{", 0x01) + Masked(kPing), 1002},
        {Masked("", 0x09), 1002},
        {Masked(half, 0x89), 1002},
        {Masked(kPing, 0x82), 1003},
        {Masked("dance") + Masked(kPing), 1007},
        {Masked(half, 0x01) + Masked(half + " ", 0x80), 1009},
        {"\x81" + std::string(13, '\xff'), 1009},
    };
    for (const auto& [bytes, code] : cases) {
        Client other = Player();
        other.Write(bytes);
        EXPECT_THAT(other.Hear(), testing::MatchesRegex(fmt::format("close {} .+", code)));
        EXPECT_EQ(other.Rest(), "");
    }
    shell.reset();
    EXPECT_EQ(player.Hear(), "close 1001 The server is stopping");
}

TEST_F(ShellTest, AnotherSitesPageGetsNoRoomConnection) {
    const auto from = [&](std::string_view origin) {
        return Client(port).Ask(Upgrade("/v1/rooms/eu", fmt::format("Origin: {}\r\n", origin)));
    };
    EXPECT_EQ(from("https://x"), "101 ");  // the server's own name
    // One only begins with the server's name, one has another port, and null names no site at all.
    for (const char* origin : {"https://x.example.org", "http://x:81", "null"})
        EXPECT_THAT(from(origin), StartsWith("403"));
}

TEST_F(ShellTest, FramesWithoutTextCountTowardsTheFloodToo) {
    // Empty pings, empty pongs, and a text whose fragments never end: none of them ever completes
    // a message that could be counted.
    for (const auto& [first, others] :
         {std::pair{Masked("", 0x89), Masked("", 0x89)}, std::pair{Masked("", 0x8A), Masked("", 0x8A)},
          std::pair{Masked("{", 0x01), Masked("", 0x00)}}) {
        Client flooder = Player();
        std::string flood = first;
        for (int i = 0; i < 25'000; ++i) flood += others;
        flooder.Write(flood);
        std::string heard;
        // The pings are answered until the limit is reached, so those pongs are skipped.
        do heard = flooder.Hear();
        while (heard.starts_with("pong"));
        EXPECT_THAT(heard, HasSubstr("limit"));
        EXPECT_THAT(flooder.Hear(), StartsWith("close 1008"));
    }
}

TEST_F(ShellTest, ASilentPlayerIsPingedAndThenGone) {
    auto members = Gather("r", 2);
    now += 5'000;
    for (Client& member : members) EXPECT_EQ(member.Hear(), "ping");
    // The pong answers the server. The empty ping behind it gets a reply, which shows that the
    // pong before it has been read.
    members[1].Write(Masked("", 0x8A) + Masked("", 0x89));
    EXPECT_EQ(members[1].Hear(), "pong ");
    // 9,999 ms after the start the member that answered still plays. One more and the silent one
    // is closed, and the other becomes master.
    now += 4'999;
    EXPECT_EQ(members[1].Say(kPing), kPong);
    now += 1;
    EXPECT_THAT(members[0].Hear(), StartsWith("close 1001"));
    EXPECT_EQ(members[1].Hear(), R"({"type":"gone","actor":1,"master":2})");
}

TEST_F(ShellTest, BurstsArriveWholeInOneOrderAndBeforeTheirSenderIsGone) {
    auto members = Gather("r", 4);
    std::string burst;
    // The spaces also end the number, so that 1 can't be taken for the start of 10.
    for (int i = 0; i < 5000; ++i) burst += Call(std::to_string(i) + std::string(100, ' '));
    {
        const auto sendAndGo = [&](Client& member) {
            member.Write(burst);
            member.SayNoMore();
        };
        const std::jthread first(sendAndGo, std::ref(members[0])), second(sendAndGo, std::ref(members[1]));
    }
    int counts[2] = {};
    // Two senders with 5,000 calls each, and one gone for each of them.
    for (int i = 0; i < 10'002; ++i) {
        const std::string frame = members[2].Hear();
        ASSERT_EQ(members[3].Hear(), frame);
        // The first 1 or 2 in a frame is its sender, as from or actor comes before the arguments.
        // Each sender's calls must count up without a gap, and its gone may come only after number
        // 4,999.
        int& count = counts[frame.at(frame.find_first_of("12")) - '1'];
        ASSERT_THAT(frame, HasSubstr(count < 5000 ? fmt::format("[{} ", count++) : "gone"));
    }
}

TEST_F(ShellTest, AMemberThatNeverReadsIsDroppedAndHoldsUpNobody) {
    const std::string call = Call(std::string(16'000, ' '));
    // Past the bound for one, and past that for all together.
    for (const ShellOptions& options :
         {ShellOptions{.rooms = {.limits = false}},
          ShellOptions{.rooms = {.limits = false}, .mostWaitingForOne = 1 << 30, .mostWaitingForAll = 1 << 20}}) {
        Start(options);
        auto members = Gather("r", 3);
        size_t sent = 0;
        for (std::string heard; !heard.starts_with(R"({"type":"gone","actor":3)"); sent += call.size()) {
            // Ends the test if the silent member is never dropped.
            ASSERT_LT(sent, 200u << 20);
            members[0].Write(call);
            // Reading one frame for each call keeps this member level with the sender, so that
            // what waits is for members[2].
            heard = members[1].Hear();
            ASSERT_NE(heard, "ended");
        }
        // Nor may the member be dropped before the bound is reached.
        EXPECT_GT(sent, std::min(options.mostWaitingForOne, options.mostWaitingForAll));
        EXPECT_THAT(members[0].Hear(), HasSubstr("gone"));
        EXPECT_EQ(members[0].Say(kPing), kPong);
    }
}

TEST_F(ShellTest, SpoiledBytesGetAnAnswerOrAClosedConnectionAndTheOthersAreServed) {
    const TemporaryFolder data;
    Api api({.data = data / "server", .limits = false});
    handle = [&](const Request& request, Reply reply) { api.Handle(request, now, std::move(reply)); };
    Start({.rooms = {.limits = false}, .behindProxy = true});
    const std::string account = Client(port).Ask(Post("/v1/auth/anonymous", "{}"));
    // The search goes on behind the 9 characters of the quoted name, finds the quote that opens
    // the value, and steps past it.
    const size_t token = account.find('"', account.find("\"idToken\"") + 9) + 1;
    const std::string bearer =
        "Authorization: Bearer " + account.substr(token, account.find('"', token) - token) + "\r\n";
    const std::vector<std::string> requests = {
        Get("/v1/health", "X-Forwarded-For: ::1, 10.0.0.1\r\nFolded: a\r\n b\r\n"),
        Get("/join?invite=a%20b&pwd=c", "Accept-Language: de-AT,en;q=0.5\r\n"),
        Get("/v0/b/quenrel/o?prefix=Drawings%2F&alt=json"),
        Post("/v1/call/friends_fetchSnapshot", R"({"data":{"uid":"u"}})", bearer),
        Post("/v0/b/quenrel/o?name=player_drawings%2Fa.json", R"({"a":[1]})", bearer + "Expect: 100-continue\r\n"),
        kChunked + "2;a=\"b\"\r\n{}\r\n0\r\nLate: x\r\n\r\n",
        Upgrade(),
    };

    auto bystanders = Gather("quiet", 2);
    Mutator mutator;
    for (int round = 0; round < 50; ++round) {
        std::vector<Client> crowd;
        while (crowd.size() < 8) {
            const bool plays = mutator.Below(2);
            // These start unspoiled, so that the spoiled frames after them reach a player who has
            // been let in.
            std::string bytes = plays ? Upgrade() + Masked(kSoundFrames[2]) + Masked(kSoundFrames[3]) : "";
            for (int i = 0; i < 4; ++i) {
                const auto maybeSpoil = [&](const std::string& text) {
                    return mutator.Below(3) ? text : mutator.Spoil(text);
                };
                // For a player both the text and the finished frame may be spoiled, which tries
                // the JSON as well as the framing.
                bytes += maybeSpoil(plays ? Masked(maybeSpoil(mutator.OneOf(kSoundFrames))) : mutator.OneOf(requests));
            }
            // The cut may fall anywhere, even at either end, where one of the two writes is empty.
            const size_t cut = mutator.Below(bytes.size() + 1);
            crowd.emplace_back(port).Write(bytes.substr(0, cut));
            crowd.back().Write(bytes.substr(cut));
        }
        for (Client& client : crowd) {
            if (mutator.Below(4) == 0) continue;  // goes without reading
            client.SayNoMore();
            EXPECT_THAT(client.Rest(), testing::AnyOf("", StartsWith("HTTP/1.1 ")));
        }
        // After every crowd the quiet room must still pass a call on.
        bystanders[0].Write(Call(""));
        ASSERT_THAT(bystanders[1].Hear(), HasSubstr("call"));
    }
    EXPECT_THAT(Client(port).Ask(Get("/v1/health")), StartsWith("200"));
    // The handler uses api, which would otherwise be destroyed before the shell.
    shell.reset();
}

}  // namespace
}  // namespace quenrel::server

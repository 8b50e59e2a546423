// The real client against the real server's program, over loopback.
#include <arpa/inet.h>
#include <unistd.h>

#include <thread>

#include "Engine/Network/Channel.h"
#include "Engine/Testing/DiskWithoutLocks.h"
#include "Game/Social/Cloud/OwnServer.h"
#include "Game/Social/Cloud/PushPoll.h"
#include "Game/Testing/NewPlayer.h"
#include "Game/Testing/TestFriend.h"
#include "Server/Shell/WebSocket.h"

namespace quenrel {
namespace {

using namespace testing;
using namespace std::string_literals;
using nlohmann::json;

// A port that takes connections and never says a word.
class SilentPort {
public:
    SilentPort() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(_socket, any, size) || listen(_socket, 8) || getsockname(_socket, any, &size))
            throw IoError("No port");
        host = "127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    }
    ~SilentPort() { close(_socket); }

    std::string host;

protected:
    int _socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
};

// One that talks without a pause to the first who comes, and opens a WebSocket if it is asked to.
class ChattyPort : public SilentPort {
public:
    ChattyPort(std::string_view first, std::string_view words) : _first(first), _words(words) {}
    ~ChattyPort() {
        shutdown(_line, SHUT_RDWR);
        _talking.join();
        close(_line);
    }

    std::atomic<size_t> said = 0;  // bytes

private:
    void Talk() {
        _line = accept(_socket, nullptr, nullptr);
        std::string text(4096, '\0');
        text.resize(static_cast<size_t>(std::max<ssize_t>(recv(_line, text.data(), text.size(), 0), 0)));
        const std::string_view kKey = "Sec-WebSocket-Key: ";
        const size_t key = text.find(kKey);
        text = key == text.npos ? "" : server::HandshakeAnswer(text.substr(key + kKey.size(), 24)).value();
        text += _first;
        for (ssize_t size = 0; size >= 0; size = send(_line, text.data(), text.size(), MSG_NOSIGNAL)) {
            said += static_cast<size_t>(size);
            text.erase(0, static_cast<size_t>(size));
            while (text.size() < 100'000) text += _words;
        }
    }

    const std::string _first, _words;
    std::atomic<int> _line = -1;
    std::thread _talking{[this] { Talk(); }};
};

struct Listening {
    Listening(INetwork& network, const std::string& url) : channel(network, url) {
        channel.Received.Subscribe(this, [this](const std::string& frame) { frames.push_back(frame); });
        channel.Ended.Subscribe(this, [this](const ChannelEnd& how) { end = how; });
    }
    Channel channel;
    std::vector<std::string> frames;
    std::optional<ChannelEnd> end;
};

// The server's program as a family starts it.
class Serve {
public:
    explicit Serve(const Path& data, const std::string& port = "0")
        : _program(ChildProcess::OwnProgram().parent_path() / "quenrel-server",
                   {"--listen", "127.0.0.1:" + port, "--data", data.string(), "--database", ""}) {
        const std::string line = _program.Pipe().ReadLine().value_or("");
        url = line.substr(std::min(line.find("http"), line.size()));
    }
    ~Serve() {
        _program.Kill();
        _program.Wait();
    }
    std::string Port() const { return url.substr(url.rfind(':') + 1); }

    std::string url;

private:
    ChildProcess _program;
};

class LoopbackTest : public NewPlayer {
protected:
    // Game time stands still meanwhile, so that no time limit depends on the machine, or passes by so much a
    // millisecond.
    void WaitUntil(const std::function<bool()>& condition, double seconds = 0) {
        for (int tries = 0; !condition(); ++tries) {
            if (tries == 60'000) throw std::runtime_error("It takes too long");
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            loop.Step(seconds);
        }
    }
    template <class T>
    T Await(Task<T> task) {
        WaitUntil([&] { return task.IsDone(); });
        return task.Result();
    }
    std::unique_ptr<OwnServer> StartServer() {
        return std::make_unique<OwnServer>(ChildProcess::OwnProgram().parent_path() / "quenrel-server",
                                           folder / "server");
    }

    LogCapture log;
    std::unique_ptr<INetwork> network = OpenNetwork();
};

TEST_F(LoopbackTest, TheOwnServerKnowsItsPlayerInTheNextRun) {
    setenv("http_proxy", "http://127.0.0.1:1", 1);
    setenv("QUENREL_DATABASE", "postgresql://127.0.0.1:1/school", 1);
    std::string uid;
    const std::string drawing = R"({"a":")" + std::string(1'000'000, 'x') + "\"}";
    {
        const auto own = StartServer();
        CloudServices player(*network, *own, folder);
        // More polls than the library would keep connections for by itself hold up nothing.
        const CancelSource polling;
        for (const char digit : {'1', '2', '3'}) {
            RunSafe(NextPushesAsync(&player.server, std::string(32, digit), polling.Token()), "Polling");
        }
        uid = Await(player.auth.EnsureSignedInAsync({}));
        Await(player.storage.UploadAsync("player_drawings/A b.json", drawing));
        polling.Cancel();
        Await(player.server.SendAsync({.url = "/v1/health"}, {}));  // so that the server doesn't end before the polls
    }
    const auto own = StartServer();
    CloudServices player(*network, *own, folder);
    EXPECT_TRUE(Await(player.callable.CallAsync("friends_getMyCode", {{"uid", uid}}, {})).contains("code"));
    CloudStorage moderator(&player.server, {.moderatorKey = Files::Read(folder / "server/moderator.key")});
    EXPECT_TRUE(Await(moderator.DownloadAsync("player_drawings/A b.json", {})).json == drawing);
    EXPECT_EQ(Await(player.server.SendAsync({.method = "POST", .url = "/v1/events", .body = "{}"}, {})).status, 401);
    EXPECT_THAT([&] { Await(player.server.SendAsync({.url = "/v1/health", .largestAnswer = 5}, {})); },
                ThrowsMessage<NetworkError>(HasSubstr("too large")));
    EXPECT_THAT(log.Lines(), IsEmpty());
}

TEST_F(LoopbackTest, TheOwnServerWorksBesideADiskWithoutLocks) {
    const DiskWithoutLocks disk;
    Files::WriteAtomically(folder / "game.lock", "");
    setenv("XDG_RUNTIME_DIR", (folder / "login").c_str(), 1);
    const auto own = StartServer();
    unsetenv("XDG_RUNTIME_DIR");
    CloudServices player(*network, *own, folder);
    Await(player.auth.EnsureSignedInAsync({}));
    EXPECT_FALSE(Files::Exists(folder / "server"));
}

TEST_F(LoopbackTest, FriendsKeepEachOtherThroughAWrongFolderAndANewPort) {
    struct Friend : CloudServices {
        Friend(INetwork& network, IServerAddress& address, const Path& folder)
            : CloudServices(network, address, folder), file(folder) {}
        FirebaseFriendCodeService codes{&auth, &callable};
        FirebaseFriendsBackend backend{&callable};
        LocalFriendsStorage file;
        FriendsService friends{&auth, &codes, &backend, &file};
    };
    const Path miasFolder = folder / "mia", tomsFolder = folder / "tom";
    auto serve = std::make_unique<Serve>(folder / "home");
    const std::string port = serve->Port();
    const auto restart = [&](const char* data, const std::string& at) {
        serve.reset();
        serve = std::make_unique<Serve>(folder / data, at);
        ASSERT_NE(serve->url, "");
    };
    const auto countFriends = [&](const Path& player, IServerAddress& address) {
        Friend nextRun(*network, address, player);
        Await(nextRun.friends.RefreshAsync({}));
        return nextRun.friends.Friends().size();
    };

    FixedServerAddress home(serve->url);
    Friend mia(*network, home, miasFolder);  // her game goes on all the time
    const auto friendsOfMia = [&] {
        Await(mia.friends.RefreshAsync({}));
        return mia.friends.Friends().size();
    };
    {
        Friend tom(*network, home, tomsFolder);
        for (Friend* player : {&mia, &tom}) Await(player->friends.InitializeAsync({}));
        Await(mia.friends.AddFriendByCodeAsync(Await(tom.codes.GetMyCodeAsync({})), {}));
        Await(tom.friends.AcceptIncomingAsync(mia.auth.UserId(), {}));
        EXPECT_EQ(friendsOfMia(), 1u);
    }
    restart("wrong", port);
    EXPECT_EQ(friendsOfMia(), 0u);
    EXPECT_EQ(countFriends(tomsFolder, home), 0u);
    restart("home", port);
    EXPECT_EQ(friendsOfMia(), 1u);
    restart("wrong", port);
    EXPECT_EQ(friendsOfMia(), 0u);

    restart("home", "0");
    ASSERT_NE(serve->Port(), port);
    FixedServerAddress moved(serve->url);
    EXPECT_EQ(countFriends(miasFolder, moved), 0u);
    for (const Path& player : {miasFolder, tomsFolder}) {
        ASSERT_TRUE(BringAccounts(player, "", serve->url));
        EXPECT_EQ(countFriends(player, moved), 1u);
    }
}

TEST_F(LoopbackTest, ABurstOfFramesArrivesWholeAndInOrderBeforeItsSenderIsGone) {
    auto own = StartServer();
    CloudServices player(*network, *own, folder);
    const std::string url = Await(player.server.ChannelUrlAsync("/v1/rooms/eu?version=1", {}));
    const std::string rest = R"("name": "R", "password": "", "maxPlayers": 2, "open": true, "visible": true,
                                "props": {}, "lobbyProps": [], "player": {"name": "P", "props": {}}})";
    Listening host(*network, url);
    host.channel.Send(R"({"type": "create", )" + rest);
    WaitUntil([&] { return host.frames.size() == 2; });
    constexpr size_t kCalls = 5000;
    {
        Listening guest(*network, url);
        guest.channel.Send(R"({"type": "join", )" + rest);
        WaitUntil([&] { return guest.frames.size() == 2; });
        for (size_t i = 0; i < kCalls; ++i) {
            guest.channel.Send(
                json{{"type", "call"}, {"to", "others"}, {"method", "M"}, {"args", {i, std::string(400, 'x')}}}.dump());
        }
    }
    WaitUntil([&] { return host.frames.back().find("\"gone\"") != std::string::npos; });
    ASSERT_EQ(host.frames.size(), 3 + kCalls + 1);
    for (size_t i = 0; i < kCalls; ++i) ASSERT_EQ(json::parse(host.frames[3 + i])["args"][0], i);

    Listening astray(*network, Await(player.server.ChannelUrlAsync("/v1/rooms/moon?version=1", {})));
    Listening rude(*network, url);
    rude.channel.Send("nonsense");
    WaitUntil([&] { return astray.end && rude.end; });
    EXPECT_THAT(*astray.end, FieldsAre(ChannelEnd::Cause::Refused, 404, _));
    EXPECT_THAT(*rude.end, FieldsAre(ChannelEnd::Cause::Closed, Gt(1000), _));
    own.reset();
    WaitUntil([&] { return host.end.has_value(); });
    EXPECT_EQ(host.end->cause, ChannelEnd::Cause::Broken);
}

TEST_F(LoopbackTest, AServerThatIsAwayOrSilentHoldsUpNobody) {
    const std::string away = "http://" + SilentPort().host;
    for (const char* url : {away.c_str(), "", "nonsense", "file:///etc/passwd", "http://"}) {
        EXPECT_THROW(Await(Fetch(network.get(), {.url = url})), NetworkError) << url;
        Listening nowhere(*network, url);
        WaitUntil([&] { return nowhere.end.has_value(); });
    }

    const SilentPort port;
    const Task<HttpAnswer> givenUp = Fetch(network.get(), {.url = "http://" + port.host});
    const Task<HttpAnswer> underWay = Fetch(network.get(), {.url = "https://" + port.host, .seconds = 100});
    Listening silent(*network, "ws://" + port.host);
    loop.StepFor(10.1);
    EXPECT_TRUE(givenUp.IsFaulted());
    EXPECT_THAT(silent.end, Optional(FieldsAre(ChannelEnd::Cause::Silent, _, _)));
    Listening outlivesTheNetwork(*network, "ws://" + port.host);
    network.reset();
}

TEST_F(LoopbackTest, AServerThatTalksWithoutAPauseIsCutOff) {
    const std::string fragment = "\0\x7e\x03\xe8"s + std::string(1000, 'x');
    const std::pair<std::string, std::string> kTalks[] = {{"", "\x81\x02{}"}, {"\x01\0"s, fragment}};
    for (const auto& [first, words] : kTalks) {
        const ChattyPort port(first, words);
        Listening told(*network, "ws://" + port.host);
        WaitUntil([&] { return told.end.has_value(); }, 0.001);
        EXPECT_EQ(told.end->cause, ChannelEnd::Cause::Broken);
    }
    const std::string away = "http://" + SilentPort().host;
    EXPECT_THROW(Await(Fetch(network.get(), {.url = away})), NetworkError) << "while time stands still";
}

TEST_F(LoopbackTest, QuittingWaitsForNoServerThatTalksWithoutAPause) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");  // in a process of its own, which ends amid the talk
    const auto play = [this] {
        const ChattyPort port("", "HTTP/1.1 100 Continue\r\n\r\n");
        const Task<HttpAnswer> answer = Fetch(network.get(), {.url = "http://" + port.host});
        WaitUntil([&] { return port.said > 20'000'000; });  // more than the system holds unread
        network.reset();
        std::exit(0);
    };
    EXPECT_EXIT(play(), ExitedWithCode(0), "");
}

TEST_F(LoopbackTest, AnOwnServerThatCannotStartIsTriedAgainLater) {
    OwnServer missing(folder / "nothing", folder);
    EXPECT_THROW(Await(missing.FindAsync()), NetworkError);

    Files::WriteAtomically(folder / "server", "a file in the folder's place");
    const auto own = StartServer();
    EXPECT_THROW(Await(own->FindAsync()), NetworkError);
    Files::Delete(folder / "server");
    EXPECT_THROW(Await(own->FindAsync()), NetworkError);
    loop.StepFor(10.1);
    EXPECT_THAT(Await(own->FindAsync()), StartsWith("http://127.0.0.1:"));
}

}  // namespace
}  // namespace quenrel

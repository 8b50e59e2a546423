// What others notice while one address does its worst: two players in a room, and a game that calls the server.
#include <thread>

#include "Benchmarks/Figure.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Services/ChildProcess.h"
#include "Server/Shell/ClientTests.h"

namespace quenrel::server {
namespace {

using std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr uint32_t kElsewhere = INADDR_LOOPBACK + 1;

struct Program {
    TemporaryFolder folder;
    ChildProcess process{ChildProcess::OwnProgram().parent_path() / "quenrel-server",
                         {"--listen", "127.0.0.1:0", "--data", folder / "data"}};
    const std::string listening = process.Pipe().ReadLine().value();
    uint16_t Port() const { return static_cast<uint16_t>(std::stoi(listening.substr(listening.rfind(':') + 1))); }
};

std::string Enter(std::string_view type, int room) {
    return Masked(fmt::format(R"({{"type":"{}","name":"{}","maxPlayers":4,"player":{{}}}})", type, room));
}
const std::string kCall = Masked(R"({"type":"call","to":"others","method":"M","args":[]})");

struct Attack {
    int connections;
    std::function<std::string(int)> greeting;  // of each connection, by its number
    std::string bytes;                         // again and again, as fast as the server takes them
};

// Its connections come back when they are closed. It ends with its owner, or after half a minute.
class Flood {
public:
    Flood(uint16_t port, const Attack& attack) : _port(port), _attack(attack) {
        while (_attack.bytes.size() < 64 * 1024) _attack.bytes += attack.bytes;
        for (int i = 0; i < attack.connections; ++i) _lines.push_back({Connect(i)});
        _thread = std::jthread([this](const std::stop_token& stop) {
            const auto end = steady_clock::now() + 30s;
            while (!stop.stop_requested() && steady_clock::now() < end) {
                for (size_t i = 0; i < _lines.size(); ++i) Push(static_cast<int>(i));
            }
        });
    }

private:
    struct Line {
        Client client;
        size_t sent = 0;
    };

    Client Connect(int number) const {
        Client client(_port, kElsewhere);
        client.Write(_attack.greeting(number));
        return client;
    }
    void Push(int number) {
        Line& line = _lines[static_cast<size_t>(number)];
        char heard[64 * 1024];
        const ssize_t count = recv(line.client.Socket(), heard, sizeof heard, MSG_DONTWAIT);
        if (count == 0 || (count < 0 && errno != EAGAIN)) line = {Connect(number)};
        const ssize_t sent = send(line.client.Socket(), _attack.bytes.data() + line.sent,
                                  _attack.bytes.size() - line.sent, MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent > 0) line.sent = (line.sent + static_cast<size_t>(sent)) % _attack.bytes.size();
    }

    const uint16_t _port;
    Attack _attack;
    std::vector<Line> _lines;
    std::jthread _thread;
};

// In milliseconds. The best of some rounds: whatever else the machine does only makes them slower.
double SlowestOfAHundred(const std::function<void()>& work) {
    double best = std::numeric_limits<double>::infinity();
    for (int round = 0; round < 3; ++round) {
        std::vector<double> times;
        const auto end = steady_clock::now() + 5s;  // all rounds have to be over before the flood is
        while (times.size() < 400 && steady_clock::now() < end) {
            const auto start = steady_clock::now();
            work();
            times.push_back(std::chrono::duration<double, std::milli>(steady_clock::now() - start).count());
            std::this_thread::sleep_for(1ms);
        }
        std::ranges::sort(times);
        best = std::min(best, times[times.size() * 99 / 100]);
    }
    return best;
}

void MessageAmid(benchmark::State& state, const Attack& attack) {
    const Program program;
    std::vector<Client> members;
    for (const char* type : {"create", "join"}) {
        Client& member = members.emplace_back(program.Port());
        member.Ask(Upgrade());
        member.Write(Enter(type, -1));
        while (member.Hear().find("joined") == std::string::npos) continue;
    }
    members[0].Hear();  // that the other has entered
    const Flood flood(program.Port(), attack);
    for (auto _ : state) {
        state.counters["ms"] = SlowestOfAHundred([&] {
            std::swap(members[0], members[1]);  // who says nothing is asked whether it is there
            members[0].Write(kCall);
            if (members[1].Hear().find("call") == std::string::npos) state.SkipWithError("The call is lost");
        });
    }
}

std::string JustEnter(int) { return Upgrade(); }
const int kOpenFiles = 900;  // a program may usually have 1,024
const Attack kLists{kOpenFiles, [](int) { return std::string(); }, Get("/v0/b/quenrel/o?prefix=Drawings")};

void RoomMessage(benchmark::State& state) { MessageAmid(state, {0, JustEnter, " "}); }
void RoomMessageAmidPings(benchmark::State& state) { MessageAmid(state, {kOpenFiles, JustEnter, Masked("", 0x89)}); }
void RoomMessageAmidFragments(benchmark::State& state) {
    MessageAmid(state, {kOpenFiles, [](int) { return Upgrade() + Masked("{", 0x01); }, Masked("", 0x00)});
}
void RoomMessageAmidCalls(benchmark::State& state) {
    MessageAmid(state, {kOpenFiles, [](int i) { return Upgrade() + Enter(i % 4 ? "join" : "create", i / 4); }, kCall});
}
void RoomMessageAmidLists(benchmark::State& state) { MessageAmid(state, kLists); }

void ServerCallAmidLists(benchmark::State& state) {
    const Program program;
    const Flood flood(program.Port(), kLists);
    Client caller(program.Port());
    for (auto _ : state) {
        state.counters["ms"] = SlowestOfAHundred([&] {
            if (!caller.Ask(Get("/v1/regions")).starts_with("200")) state.SkipWithError("There is no answer");
        });
    }
}

#define ONCE Iterations(1)->Repetitions(1)
BENCHMARK(RoomMessage)->ONCE;
BENCHMARK(RoomMessageAmidPings)->ONCE;
BENCHMARK(RoomMessageAmidFragments)->ONCE;
BENCHMARK(RoomMessageAmidCalls)->ONCE;
BENCHMARK(RoomMessageAmidLists)->ONCE;
BENCHMARK(ServerCallAmidLists)->ONCE;

const std::string kOnce = "/iterations:1/repeats:1";
const Figure kFigures[] = {
    Figure::Counter("server-room-message-p99", "RoomMessage" + kOnce, "ms"),
    Figure::Counter("server-room-message-p99-amid-pings", "RoomMessageAmidPings" + kOnce, "ms", 5),
    Figure::Counter("server-room-message-p99-amid-fragments", "RoomMessageAmidFragments" + kOnce, "ms", 5),
    Figure::Counter("server-room-message-p99-amid-calls", "RoomMessageAmidCalls" + kOnce, "ms", 5),
    Figure::Counter("server-room-message-p99-amid-lists", "RoomMessageAmidLists" + kOnce, "ms", 5),
    Figure::Counter("server-call-p99-amid-lists", "ServerCallAmidLists" + kOnce, "ms", 20),
};

}  // namespace
}  // namespace quenrel::server

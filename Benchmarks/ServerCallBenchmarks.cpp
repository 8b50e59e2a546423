// What a call costs the server, without the socket: a hundred who are playing, among few players and among many.
#include "Benchmarks/Figure.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

constexpr size_t kPlaying = 100;

// Everybody has an avatar and a friend; those who are playing have 50, and lie scattered among the others.
struct Town : TestServer {
    explicit Town(size_t players) {
        json avatar = {{"schemaVersion", 1}};
        for (const std::string alias : {"Body", "Eyes", "Mouth", "Hair", "Shirt", "Hat"}) {
            avatar["layers"].push_back({{"alias", alias}, {"optionId", alias + "1"}, {"colorId", "c3"}});
        }
        std::optional<Account> lonely;
        for (size_t i = 0; i < players; ++i) {
            const Account player = SignUp();
            Call(player, "avatar_saveCurrent", {{"avatarJson", avatar.dump()}});
            // Of 100,000 players every 1000th is playing, of 100 everyone. Fewer than 100 would
            // make the divisor zero, and a number that isn't a multiple of 100 can give more than
            // 100 who play.
            if (i % (players / kPlaying) == 0) {
                playing.push_back(player);
            } else if (lonely) {
                // Emptied as the pair is made, so that the next one starts a new pair.
                Befriend(*std::exchange(lonely, std::nullopt), player);
            } else {
                lonely = player;
            }
        }
        for (size_t i = 0; i < kPlaying; ++i) {
            // A ring: player 0 befriends 1 to 25 and is befriended by 75 to 99, which makes 50. No
            // pair comes up twice, as 25 steps are less than half the ring.
            for (size_t step = 1; step <= 25; ++step) Befriend(playing[i], playing[(i + step) % kPlaying]);
        }
    }

    static Town& Of(int64_t players) {
        // A town is built once per size and then shared by all benchmarks and their repeated runs,
        // so each has to leave it as it was.
        static std::map<int64_t, Town> towns;
        return towns.try_emplace(players, players).first->second;
    }

    void Measure(benchmark::State& state, const std::vector<Request>& requests) {
        const Reply check = [&](const Response& response) {
            if (response.status != 200) state.SkipWithError(response.body.c_str());
        };
        size_t next = 0;
        for (auto _ : state) api->Handle(requests[next++ % requests.size()], ++now, check);
        // After 250 passes over 200 requests, 150 more are sent off the clock. Otherwise a run
        // could stop between asking and cancelling, and the next would find a request still open.
        for (; next % requests.size() != 0; ++next) Send(requests[next % requests.size()]);  // back to the start
    }

    std::vector<Account> playing;
};

void FetchFriends(benchmark::State& state) {
    Town& town = Town::Of(state.range(0));
    std::vector<Request> requests;
    for (const Account& player : town.playing) requests.push_back(Town::CallOf(player, "friends_fetchSnapshot"));
    town.Measure(state, requests);
}
BENCHMARK(FetchFriends)->Arg(100)->Arg(100'000);

void AskAndCancel(benchmark::State& state) {
    Town& town = Town::Of(state.range(0));
    std::vector<Request> requests;
    for (size_t i = 0; i < kPlaying; ++i) {
        for (const char* function : {"friends_sendRequest", "friends_cancelOutgoing"}) {
            // Forty places on in the ring is beyond the 25 friends on either side, so the two are
            // strangers. The cancelling has to follow its own asking directly.
            requests.push_back(
                Town::CallOf(town.playing[i], function, {{"otherUid", town.playing[(i + 40) % kPlaying].uid}}));
        }
    }
    town.Measure(state, requests);
}
BENCHMARK(AskAndCancel)->Arg(100)->Arg(100'000);

const Figure kFigures[] = {
    Figure::Microseconds("server-fetch-50-friends", "FetchFriends/100"),
    Figure::Ratio("server-fetch-friends-100000-players-vs-100", "FetchFriends/100000", "FetchFriends/100", 1.5),
    Figure::Microseconds("server-friend-request", "AskAndCancel/100"),
    Figure::Ratio("server-friend-request-100000-players-vs-100", "AskAndCancel/100000", "AskAndCancel/100", 1.5),
};

}  // namespace
}  // namespace quenrel::server

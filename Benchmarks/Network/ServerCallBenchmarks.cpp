// What a call costs the server, without the socket: among 100 players who all play, and among 100,000 of whom a
// tenth do.
#include "Benchmarks/Figure.h"
#include "Server/Accounts/Secrets.h"
#include "Server/Friends/Pair.h"
#include "Server/Testing/TestServer.h"

namespace quenrel::server {
namespace {

// Everybody has an avatar. Those who are playing have 50 friends, lie scattered among the others and call in turn.
// It is written straight into the tables: asking the server for all this would take minutes.
struct Town : TestServer {
    explicit Town(int64_t players) {
        json avatar = {{"schemaVersion", 1}};
        for (const std::string alias : {"Body", "Eyes", "Mouth", "Hair", "Shirt", "Hat"}) {
            avatar["layers"].push_back({{"alias", alias}, {"optionId", alias + "1"}, {"colorId", "c3"}});
        }
        const std::string avatarJson = avatar.dump();
        const int64_t count = std::max<int64_t>(100, players / 10), apart = players / count;
        api.reset();
        auto database = Database();
        database->Run("PRAGMA cache_size = -200000");
        InTransaction(*database, [&] {
            for (int64_t id = 0; id < players; ++id) {
                const Account player{NewId(), NewToken()};
                database->Run(
                    "INSERT INTO players (id, uid, code, refresh_hash, seen, avatar) VALUES ($1, $2, $3, $4, 0, $5)",
                    {id, player.uid, "JQ-" + std::to_string(id), NewToken(), avatarJson});
                database->Run("INSERT INTO id_tokens (hash, player, expires) VALUES ($1, $2, $3)",
                              {HashOf(player.idToken), id, (now + 24 * kHour) / kSecond});
                if (id % apart != 0) continue;
                playing.push_back(player);
                for (int64_t step = -25; step <= 25; ++step) {
                    if (step == 0) continue;
                    database->Run("INSERT INTO links (player, other, kind, since) VALUES ($1, $2, $3, 0)",
                                  {id, (id + step * apart + players) % players, Link::Friend});
                }
            }
        });
        database.reset();
        Restart();
        // As on a server that has been running: the first touch of each page of the file would be measured otherwise.
        for (const Account& player : playing) Send(CallOf(player, "friends_fetchSnapshot"));
    }

    // Every place in `playing` once, and neighbours far apart, so that nobody finds their friends in a cache.
    size_t Turn(size_t turn) const { return turn * 3571 % playing.size(); }

    static Town& Of(int64_t players) {
        static std::map<int64_t, Town> towns;
        return towns.try_emplace(players, players).first->second;
    }

    void Measure(benchmark::State& state, const std::vector<Request>& requests) {
        const Reply check = [&](const Response& response) {
            if (response.status != 200) state.SkipWithError(response.body.c_str());
        };
        // A second or more passes between a player's turns, so that in both towns each turn writes their presence.
        for (auto _ : state) api->Handle(requests[next++ % requests.size()], now += 10, check);
        if (next % 2 != 0) Send(requests[next++ % requests.size()]);  // no friend request stays open
    }

    std::vector<Account> playing;
    size_t next = 0;  // a run goes on where the last one ended
};

void FetchFriends(benchmark::State& state) {
    Town& town = Town::Of(state.range(0));
    std::vector<Request> requests;
    for (size_t turn = 0; turn < town.playing.size(); ++turn) {
        requests.push_back(Town::CallOf(town.playing[town.Turn(turn)], "friends_fetchSnapshot"));
    }
    town.Measure(state, requests);
}
BENCHMARK(FetchFriends)->Arg(100)->Arg(100'000)->Repetitions(25);

// By somebody who has all that one may have, and only friends with the largest avatar: everybody else waits meanwhile.
void FetchFullLists(benchmark::State& state) {
    static Town town(1000);
    static const std::vector<Request> requests = [] {
        town.api.reset();
        const auto database = town.Database();
        InTransaction(*database, [&] {
            database->Run("UPDATE players SET avatar = $1", {R"({"a":")" + std::string(8184, 'x') + R"("})"});
            database->Run("DELETE FROM links");
            for (int64_t other = 1; other < 1000; ++other) {
                const Link::Kind kind = other <= 200   ? Link::Friend
                                        : other <= 700 ? Link::Incoming
                                        : other <= 800 ? Link::Outgoing
                                                       : Link::Blocked;
                database->Run("INSERT INTO links (player, other, kind, since) VALUES (0, $1, $2, 0)", {other, kind});
            }
        });
        town.Restart();
        return std::vector{Town::CallOf(town.playing[0], "friends_fetchSnapshot")};
    }();
    town.Measure(state, requests);
}
BENCHMARK(FetchFullLists)->Repetitions(25);

void AskAndCancel(benchmark::State& state) {
    Town& town = Town::Of(state.range(0));
    std::vector<Request> requests;
    for (size_t turn = 0; turn < town.playing.size(); ++turn) {
        const size_t i = town.Turn(turn);
        for (const char* function : {"friends_sendRequest", "friends_cancelOutgoing"}) {
            requests.push_back(Town::CallOf(town.playing[i], function,
                                            {{"otherUid", town.playing[(i + 40) % town.playing.size()].uid}}));
        }
    }
    town.Measure(state, requests);
}
BENCHMARK(AskAndCancel)->Arg(100)->Arg(100'000)->Repetitions(25);

// The large town lives in memory whose caches all programs share, so an undisturbed run takes more tries.
const std::string kOften = "/repeats:25";
const Figure kFigures[] = {
    Figure::Microseconds("server-fetch-50-friends", "FetchFriends/100" + kOften),
    Figure::Ratio("server-fetch-friends-100000-players-vs-100", "FetchFriends/100000" + kOften,
                  "FetchFriends/100" + kOften, 1.5),
    Figure::Ratio("server-fetch-full-lists-vs-50-friends", "FetchFullLists" + kOften, "FetchFriends/100" + kOften, 20),
    Figure::Microseconds("server-friend-request", "AskAndCancel/100" + kOften),
    Figure::Ratio("server-friend-request-100000-players-vs-100", "AskAndCancel/100000" + kOften,
                  "AskAndCancel/100" + kOften, 1.5),
};

}  // namespace
}  // namespace quenrel::server

// Waiting for invitations costs the idle menu nothing between two polls.
#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Network/Network.h"
#include "Game/App/GameApp.h"

namespace quenrel {
namespace {

// One answer serves all questions: the player has an account, a friend and no invitation. Nothing is ever pushed.
struct QuietServer : INetwork {
    Task<HttpAnswer> Send(HttpRequest request, CancelToken) override {
        polls += request.url.ends_with("friends_fetchPendingGameInvites");
        if (request.url.ends_with("/push/next")) return push.GetTask();
        return FromResult(HttpAnswer{.status = 200, .body = R"({"uid": "mia", "idToken": "a", "refreshToken": "b",
                                                              "result": {"friends": [{"uid": "tom"}]}})"});
    }
    std::unique_ptr<ILine> Connect(std::string, Listener) override { return nullptr; }

    int polls = 0;
    CompletionSource<HttpAnswer> push;
};

void MenuBetweenPolls(benchmark::State& state) {
    const NewPlayer player;
    for (auto _ : state) {
        QuietServer server;
        GameApp game(nullptr, [&](Container& services) { services.Use<INetwork>(server); });
        if (!game.loop.StepUntil([&] { return server.polls == 3; }, 30)) state.SkipWithError("The menu doesn't poll");
        game.loop.StepFor(0.25);  // the answer is read
        const int64_t before = AllocationCount();
        game.loop.StepFor(7.5);
        const int64_t allocations = AllocationCount() - before;
        state.counters["allocations"] = static_cast<double>(allocations);
    }
}
BENCHMARK(MenuBetweenPolls)->Iterations(1)->Repetitions(1);
const Figure kBetweenPolls = Figure::Counter("menu-between-two-polls-for-invitations",
                                             "MenuBetweenPolls/iterations:1/repeats:1", "allocations", 0);

}  // namespace
}  // namespace quenrel

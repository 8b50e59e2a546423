// Who draws alone doesn't pay for the network: the game as it ships, with sockets and its own server, against the
// same game without them.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Solo/SoloCosts.h"
#include "Engine/Data/Json.h"
#include "Engine/Services/ChildProcess.h"

namespace quenrel {
namespace {

// Two play at the same time, so that both meet the same machine, and each cost is the best of five.
void SoloGame(benchmark::State& state) {
    const Path program = ChildProcess::OwnProgram().parent_path() / "quenrel-solo";
    for (auto _ : state) {
        SoloCosts online{kNoLimit, kNoLimit, kNoLimit}, offline = online;
        const auto keepBest = [](SoloCosts& best, ChildProcess& game) {
            const std::optional<std::string> said = game.Pipe().ReadLine();
            if (game.Wait() != 0 || !said) return;
            const auto costs = FromJson<SoloCosts>(*said);
            for (const auto cost :
                 {&SoloCosts::startMilliseconds, &SoloCosts::menuMebibytes, &SoloCosts::inkMilliseconds}) {
                best.*cost = std::min(best.*cost, costs.*cost);
            }
        };
        for (int round = 0; round < 5; ++round) {
            ChildProcess with(program, {"online"}), without(program, {"offline"});
            keepBest(online, with);
            keepBest(offline, without);
        }
        if (std::max(online.inkMilliseconds, offline.inkMilliseconds) == kNoLimit) {
            return state.SkipWithError("No game came to its end");
        }
        state.counters["ms to the menu"] = online.startMilliseconds;
        state.counters["x to the menu"] = online.startMilliseconds / offline.startMilliseconds;
        state.counters["MiB"] = online.menuMebibytes;
        state.counters["x memory"] = online.menuMebibytes / offline.menuMebibytes;
        state.counters["ms"] = online.inkMilliseconds;
        state.counters["x"] = online.inkMilliseconds / offline.inkMilliseconds;
    }
}
BENCHMARK(SoloGame)->Iterations(1)->Repetitions(1);

const std::string kSolo = "SoloGame/iterations:1/repeats:1";
const Figure kFigures[] = {
    Figure::Counter("solo-start", kSolo, "ms to the menu"),
    Figure::Counter("solo-start-with-network-vs-without", kSolo, "x to the menu", 1.15),
    Figure::Counter("solo-menu-memory", kSolo, "MiB"),
    Figure::Counter("solo-menu-memory-with-network-vs-without", kSolo, "x memory", 1.15),
    Figure::Counter("solo-ink-delay", kSolo, "ms"),
    Figure::Counter("solo-ink-delay-with-network-vs-without", kSolo, "x", 1.15),
};

}  // namespace
}  // namespace quenrel

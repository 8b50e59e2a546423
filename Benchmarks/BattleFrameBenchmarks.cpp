// A battle is as smooth at its end as at its start, and only what moves in it is painted.
#include <GLES3/gl3.h>

#include <ctime>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Painting/Damage.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Game/App/GameApp.h"
#include "Game/DadiZaze/Rules/DadiZazeConfig.h"
#include "Game/DadiZaze/Rules/IDadiZazeLevelDataService.h"
#include "Game/DadiZaze/Screens/DadiZazeLoopState.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Robot/Tracing/Tracer.h"

namespace quenrel {
namespace {

constexpr Rect kScreen{0, 0, 1920, 1080};
// Nothing ever comes here: the towers at the left, and the moon.
constexpr Rect kStillScenery[] = {{0, 0, 60, 900}, {340, 760, 160, 90}};

// Always the same figure on both sides, and nobody falls: every ten seconds are like the others, once the first
// paint is in the air. The two have different paces, so that they meet in every way within that time.
DadiZazeConfig EvenBattle(const DadiZazeLevelConfig& level) {
    SpellStrokeLine ring{.PauseBeforeMs = 300, .DurationSec = 1.1f};
    for (float degrees = 0; degrees <= 360; degrees += 4) ring.Points.push_back(Quat::AboutZ(degrees) * Vec3{2, 0, 0});
    const SpellBattleTrack track{.Figures = {{.IsValid = true, .lines = {ring}, .Accuracy = 0.9f}}};
    return {.OpponentTrack = std::make_shared<SpellBattleTrack>(track),
            .Level = &level,
            .Templates = {Template::Load(level.templatePaths[0])},
            .Balance = {.hpMax = 9000, .streakBonus = 0}};
}

struct Frame {
    double at, milliseconds, shareOfScreen, allocations, components;
    bool paintsStillScenery;
};

std::vector<Frame> PlayABattle() {
    const NewPlayer player;
    GameApp game{OpenOffscreen(1920, 1080)};
    Robot robot{game.loop};
    robot.Play("tap GroupView_dadi_zaze\nwait BattleLevel_MageFigures");
    RunSafe(World::Current().LoadScene("DadiZaze"), "[Benchmark]");
    game.loop.StepFor(1);
    game.services.Get<StateMachine>().Enter<DadiZazeLoopState>(
        EvenBattle(game.services.Get<IDadiZazeLevelDataService>().GetAllLevels()[0]));
    game.loop.StepFor(1);  // all come in

    std::vector<Frame> frames;
    std::clock_t last = std::clock();
    int64_t allocated = AllocationCount();
    game.loop.paintEvery = std::numeric_limits<int>::max();  // it is done here, to see where
    robot.beforeStep = [&, start = Time::Now()] {
        Frame frame{.at = Time::Now() - start};
        for (const Rect& part : Graphics::Paint()) {
            frame.shareOfScreen += static_cast<double>(Area(part) / Area(kScreen));
            for (const Rect& still : kStillScenery) frame.paintsStillScenery |= part.Overlaps(still);
        }
        glFinish();
        const std::clock_t now = std::clock();
        frame.milliseconds = 1000.0 * static_cast<double>(now - std::exchange(last, now)) / CLOCKS_PER_SEC;
        frame.allocations = static_cast<double>(AllocationCount() - allocated);
        frame.components = static_cast<double>(World::Current().FindAll<Component>().size());
        frames.push_back(frame);
        allocated = AllocationCount();
    };
    FightBattle(robot, {.wobble = 0.1f, .speed = 850, .pause = 0.4f});
    return frames;
}

void WholeBattle(benchmark::State& state) {
    for (auto _ : state) {
        const std::vector<Frame> frames = PlayABattle();
        const auto mean = [&](double Frame::* what, double from, double to) {
            double sum = 0, count = 0;
            for (const Frame& frame : frames) {
                if (frame.at >= from && frame.at < to) sum += frame.*what, ++count;
            }
            return sum / count;
        };
        const auto lateToEarly = [&](double Frame::* what) { return mean(what, 49, 59) / mean(what, 2, 12); };
        state.counters["ms"] = mean(&Frame::milliseconds, 0, 59);
        state.counters["x"] = lateToEarly(&Frame::milliseconds);
        state.counters["x area"] = lateToEarly(&Frame::shareOfScreen);
        state.counters["x allocations"] = lateToEarly(&Frame::allocations);
        state.counters["x components"] = lateToEarly(&Frame::components);
        state.counters["share"] = mean(&Frame::shareOfScreen, 0, 59);
        state.counters["frames"] = static_cast<double>(std::ranges::count_if(frames, &Frame::paintsStillScenery));
    }
}
BENCHMARK(WholeBattle)->Iterations(1)->Repetitions(1);
const std::string kBattle = "WholeBattle/iterations:1/repeats:1";
const Figure kFrame = Figure::Counter("battle-frame", kBattle, "ms");
const Figure kLateFrame = Figure::Counter("battle-frame-last-ten-seconds-vs-first", kBattle, "x", 1.2);
// The two times are taken many seconds apart, so a machine that gets busy shows in them. These three it can't change.
const Figure kLateArea = Figure::Counter("battle-frame-painted-last-ten-seconds-vs-first", kBattle, "x area", 1.2);
const Figure kLateMemory =
    Figure::Counter("battle-frame-memory-last-ten-seconds-vs-first", kBattle, "x allocations", 1.2);
const Figure kLateScene = Figure::Counter("battle-frame-scene-last-ten-seconds-vs-first", kBattle, "x components", 1.2);
const Figure kPainted = Figure::Counter("battle-frame-share-of-screen-painted", kBattle, "share", 0.25);
const Figure kScenery = Figure::Counter("battle-frames-that-paint-still-scenery", kBattle, "frames", 0);

}  // namespace
}  // namespace quenrel

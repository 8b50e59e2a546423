// How long a player waits from the tap on a drawing until the first stroke can begin.
#include <chrono>
#include <numeric>

#include "Benchmarks/Figure.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/Robot.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Widgets.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/App/GameApp.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"

namespace quenrel {
namespace {

constexpr double kFrameMilliseconds = 1000.0 / 60;
constexpr size_t kHopeless = 600;  // frames

// By the clock on the wall, in a game that has just started: every frame is painted, and none is shorter than a beat.
std::vector<double> MillisecondsOfFrames(const std::string& group, const std::string& drawing) {
    const LogCapture quiet;
    const TemporaryFolder folder;
    Files::UseFolders(folder, folder);
    GameApp game(OpenOffscreen(1920, 1080));
    Robot robot(game.loop);
    robot.Play("sleep 3\ntap GroupView_" + group + "\nsleep 1");
    Button& tile = *robot.WaitFor("PreviewItem_" + drawing).GetBelow<Button>();
    game.services.Get<IProgressService>().IncrementCompletedDrawings();  // so that an advert is asked for, too
    game.loop.paintEvery = 1;
    game.loop.StepFor(0.5);

    std::vector<double> frames;
    const auto frame = [&](auto input) {
        const auto start = std::chrono::steady_clock::now();
        input();
        game.loop.Step();
        FrameLoop::ReadPixel(0, 0);  // the device has finished it
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - start;
        frames.push_back(std::max(took.count(), kFrameMilliseconds));
    };
    const auto mayDraw = [&] {
        return dynamic_cast<DrawLoopState*>(game.services.Get<StateMachine>().ActiveState()) &&
               !Pointer::IsOverUi({960, 540});
    };
    frame([&] { tile.Clicked.Raise(); });
    while (!mayDraw() && frames.size() < kHopeless) frame([] {});
    return frames;
}

// The frames are the same each time, and other programs only ever make one longer: each counts with its best of five.
double MillisecondsToOpen(const std::string& group, const std::string& drawing) {
    std::vector<double> best;
    for (int round = 0; round < 5; ++round) {
        const std::vector<double> frames = MillisecondsOfFrames(group, drawing);
        best.resize(std::max(best.size(), frames.size()), kNoLimit);
        for (size_t i = 0; i < frames.size(); ++i) best[i] = std::min(best[i], frames[i]);
    }
    return std::accumulate(best.begin(), best.end(), 0.0);
}

// The slowest of the longest drawings of each kind.
void OpenDrawing(benchmark::State& state) {
    for (auto _ : state) {
        state.counters["ms"] = std::max({MillisecondsToOpen("Cats", "WizardCat"), MillisecondsToOpen("Neon", "NeonCat"),
                                         MillisecondsToOpen("PixelArt", "PixelDragon")});
    }
    Files::UseFolders("", "");
}
BENCHMARK(OpenDrawing)->Iterations(1)->Repetitions(1);
const Figure kOpening = Figure::Counter("tap-to-first-stroke", "OpenDrawing/iterations:1/repeats:1", "ms", 500);

}  // namespace
}  // namespace quenrel

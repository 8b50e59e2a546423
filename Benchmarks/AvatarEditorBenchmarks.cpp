// Dressing the avatar answers at once and leaves nothing behind.
#include <GLES3/gl3.h>

#include <ctime>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Platform/Robot.h"
#include "Engine/UI/Widgets.h"
#include "Game/App/GameApp.h"
#include "Game/Avatar/Layers/IAvatarService.h"

namespace quenrel {
namespace {

// The processor time that some work takes on this thread, where a player would feel it.
template <class Work>
double Milliseconds(Work work, clockid_t clock = CLOCK_THREAD_CPUTIME_ID) {
    timespec start, end;
    clock_gettime(clock, &start);
    work();
    clock_gettime(clock, &end);
    return static_cast<double>(end.tv_sec - start.tv_sec) * 1e3 +
           static_cast<double>(end.tv_nsec - start.tv_nsec) / 1e6;
}

struct Playing : NewPlayer {
    explicit Playing(const std::string& script) {
        robot.Play(script + "\nsleep 3");
        game.loop.paintEvery = 1;
        game.loop.StepFor(0.2);
    }
    static void Tap(const std::string& name) { World::Current().FindNode(name)->GetBelow<Button>()->Clicked.Raise(); }

    // Gives how many options it has.
    size_t OpenLargestCategory() {
        IAvatarService& avatars = game.services.Get<IAvatarService>();
        const auto size = [&](const AvatarEditableCategory& category) {
            return avatars.GetOptions(category.Alias).size();
        };
        const AvatarEditableCategory largest = std::ranges::max(avatars.GetEditableCategories(), {}, size);
        Tap("Category_" + largest.Alias);
        game.loop.StepFor(0.5);
        return size(largest);
    }

    GameApp game{OpenOffscreen(1920, 1080)};
    Robot robot{game.loop};
};

const std::string kToProfile = "tap AchievementsButton\ntap CancelButton";
const std::string kToEditor = kToProfile + "\ntap AvatarButton";

// Every option for the first time, after a second's look at it: in which frame the picture is final, and what the tap
// and its two frames cost.
void TapAnOption(benchmark::State& state) {
    for (auto _ : state) {
        Playing playing(kToEditor);
        double frames = 0, slowest = 0;
        for (size_t option = playing.OpenLargestCategory(); option-- > 0;) {
            const std::string tile = "Option_" + std::to_string(option);
            playing.robot.WaitFor(tile);
            playing.game.loop.StepFor(1);
            double took = Milliseconds([&] { Playing::Tap(tile); });
            Bitmap before;
            for (int frame = 1; frame <= 6; ++frame) {
                const double step = Milliseconds([&] { playing.game.loop.Step(); });
                if (frame <= 2) took += step;
                Bitmap now = FrameLoop::ReadPicture();
                if (now.pixels != before.pixels) frames = std::max<double>(frames, frame);
                before = std::move(now);
            }
            slowest = std::max(slowest, took);
        }
        state.counters["frames"] = frames;
        state.counters["ms"] = slowest;
    }
}
BENCHMARK(TapAnOption)->Iterations(1)->Repetitions(1);
const std::string kTap = "TapAnOption/iterations:1/repeats:1";
const Figure kTapFrames = Figure::Counter("avatar-editor-tap-to-screen", kTap, "frames", 2);
const Figure kTapTime = Figure::Counter("avatar-editor-slowest-tap", kTap, "ms", 2000.0 / 60);

// Nobody knows beforehand what the dice will bring, so all its new parts are drawn within the frame of the tap.
void TapRandom(benchmark::State& state) {
    for (auto _ : state) {
        Playing playing(kToEditor);
        std::vector<double> times;
        for (int tap = 0; tap < 21; ++tap) {
            times.push_back(Milliseconds([&] {
                Playing::Tap("RandomButton");
                playing.game.loop.Step();
                playing.game.loop.Step();
            }));
            playing.game.loop.StepFor(0.5);
        }
        std::ranges::sort(times);
        state.counters["ms"] = times[times.size() / 2];
    }
}
BENCHMARK(TapRandom)->Iterations(1)->Repetitions(1);
const Figure kRandomTime =
    Figure::Counter("avatar-editor-usual-random", "TapRandom/iterations:1/repeats:1", "ms", 2000.0 / 60);

void TapAThousandTimes(benchmark::State& state) {
    const auto nodes = [] { return static_cast<double>(World::Current().FindAll<Rectangle>().size()); };
    const auto pictures = [] {
        double count = 0;
        for (GLuint name = 1; name < 100'000; ++name) count += glIsTexture(name);
        return count;
    };
    for (auto _ : state) {
        Playing playing(kToEditor);
        const size_t options = playing.OpenLargestCategory();
        const auto tap = [&](size_t times) {
            for (size_t left = times; left-- > 0;) {  // always ends with the same avatar
                Playing::Tap(left % 2 ? "Swatch_" + std::to_string(left / 2 % 7)
                                      : "Option_" + std::to_string(left / 2 % options));
                playing.game.loop.Step();
            }
            playing.game.loop.StepFor(3);
        };
        tap(2 * options);  // small pictures are kept once they were seen
        const double nodesBefore = nodes(), picturesBefore = pictures();
        tap(1000);
        state.counters["nodes"] = nodes() - nodesBefore;
        state.counters["pictures"] = pictures() - picturesBefore;
    }
}
BENCHMARK(TapAThousandTimes)->Iterations(1)->Repetitions(1);
const std::string kThousand = "TapAThousandTimes/iterations:1/repeats:1";
const Figure kNodesLeft = Figure::Counter("avatar-editor-1000-taps-leave-nodes", kThousand, "nodes", 0);
const Figure kPicturesLeft = Figure::Counter("avatar-editor-1000-taps-leave-pictures", kThousand, "pictures", 0);

// All that every thread does for a screen until it is complete. Few frames are painted, so that what the tiles of a
// group spend on moving in hardly counts.
double MillisecondsToOpen(const std::string& road, const std::string& button) {
    Playing playing(road + "\nwait " + button);
    playing.game.loop.paintEvery = 10;
    const auto open = [&] {
        Playing::Tap(button);
        playing.game.loop.StepFor(1);
        FrameLoop::ReadPixel(0, 0);
    };
    return Milliseconds(open, CLOCK_PROCESS_CPUTIME_ID);
}

void OpenEditor(benchmark::State& state) {
    for (auto _ : state) {
        state.counters["x"] =
            MillisecondsToOpen(kToProfile, "AvatarButton") / MillisecondsToOpen("", "GroupView_Animals");
    }
}
BENCHMARK(OpenEditor)->Iterations(1)->Repetitions(1);
const Figure kOpenEditor =
    Figure::Counter("avatar-editor-opening-vs-group", "OpenEditor/iterations:1/repeats:1", "x", 2);

}  // namespace
}  // namespace quenrel

// What a member with an altered game can do to a frame of ours: it fills the page at once with what takes longest to
// paint. That may cost little more than an eager child does.
#include <GLES3/gl3.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/Network/RemotePage.h"
#include "Benchmarks/NewPlayer.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"
#include "Game/Testing/RubbedPart.h"

namespace quenrel {
namespace {

// Up and down the whole page.
std::vector<FinalStrokeData> Scribble(int count, LineDrawnType brush) {
    std::vector<FinalStrokeData> strokes;
    for (int number = 0; number < count; ++number) {
        FinalStrokeData& stroke = strokes.emplace_back(WideWash(number % 7, number));
        stroke.lineType = static_cast<int>(brush);
        for (int i = 0; i < 20; ++i) {
            stroke.xs.push_back(-11 + 1.1f * static_cast<float>(i) + 0.01f * static_cast<float>(number));
            stroke.ys.push_back(i % 2 ? 6 : -6);
        }
    }
    return strokes;
}

struct PageOfAnother {
    PageOfAnother() {
        page.camera.orthographicSize = 7;  // as in a match
        seats.Open(2);
        seats.Enter(kActor, "", "");
        display.Construct(&playback, &page.lineTypes);
        loop.StepFor(0.5);
    }

    // The processor time of the longest frame while the strokes arrive, after a zoom, and while all of it is alive.
    double SlowestFrame(std::vector<FinalStrokeData> strokes) {
        for (FinalStrokeData& stroke : strokes) {
            stroke.actorNumber = kActor;
            stroke.isPlain = !store.AddFinalStroke(kActor, stroke);
            net.OnFinalStrokeReceived.Raise(stroke);
        }
        Play(30);
        page.camera.orthographicSize = 6;
        Play(10);
        FinalDrawingAnimationPlan plan;
        for (int step = 0; step < 10; ++step) {
            plan.Parts.push_back(
                {.StepIndices = {step},
                 .Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 6}, .Duration = 1}}});
        }
        display.SetFinalAnimationPlan(&plan);
        display.CompleteAndPlayFinalAnimation();
        Play(10);
        return slowest;
    }
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) {
            const std::clock_t start = std::clock();
            loop.Step();
            glFinish();
            slowest = std::max(slowest, 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
        }
    }

    static constexpr int kActor = 2;
    NewPlayer player;
    FrameLoop loop{OpenOffscreen(1920, 1080)};
    RoomClient client{nullptr, nullptr};
    RealtimeMultiplayerService net{&client, nullptr, nullptr};
    RoomSeats seats;
    RealtimeDrawingStateStore store{seats};
    FinalDrawingAnimationPlaybackService playback;
    RemotePage page;
    RemoteLineVisualizer& display = page.Watch(net, kActor);
    double slowest = 0;
};

void StrangerScribbles(benchmark::State& state) {
    for (auto _ : state) {
        const double eager = PageOfAnother().SlowestFrame(RubOver(*DrawingTemplate::LoadPart("BeeAndFlower", 1)));
        double slowest = 0;
        for (const auto& [count, brush] : {std::pair(100, LineDrawnType::StampWatercolor),
                                           {100, LineDrawnType::StampHighlighter},
                                           {3000, LineDrawnType::Contour}}) {
            slowest = std::max(slowest, PageOfAnother().SlowestFrame(Scribble(count, brush)));
        }
        state.counters["ms"] = slowest;
        state.counters["x"] = slowest / eager;
    }
}
BENCHMARK(StrangerScribbles)->Iterations(1)->Repetitions(1);

const std::string kScribbles = "StrangerScribbles/iterations:1/repeats:1";
const Figure kStranger[] = {
    Figure::Counter("stranger-slowest-frame", kScribbles, "ms"),
    Figure::Counter("stranger-slowest-frame-vs-eager-child", kScribbles, "x", 1.5),
};

}  // namespace
}  // namespace quenrel

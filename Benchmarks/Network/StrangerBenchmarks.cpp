// What members with altered games can do to a frame of ours: three of them fill the page at once with the strokes that
// take longest to paint.
#include <GLES3/gl3.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/Network/RemotePage.h"
#include "Benchmarks/NewPlayer.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/RealtimeMultiplayer/Networking/Drawing/RealtimeDrawingStateStore.h"
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"

namespace quenrel {
namespace {

struct Strangers {
    Strangers() {
        page.camera.orthographicSize = 7;  // as in a match
        seats.Open(4);
        for (const int actor : {1, 2, 3}) {
            seats.Enter(actor, "", std::to_string(actor));
            displays.push_back(&page.Watch(net, actor));
            displays.back()->Construct(&playback, &page.lineTypes);
        }
        loop.StepFor(0.5);
    }
    // Up and down the whole page.
    void Scribble(int actor, int number, LineDrawnType brush, float width) {
        FinalStrokeData stroke{.actorNumber = actor,
                               .stepIndex = number % 7,
                               .lineWidth = width,
                               .r = 0.3f,
                               .g = 0.7f,
                               .b = 1,
                               .a = 1,
                               .sortingLayer = "Contour",
                               .sortingOrder = number,
                               .lineType = static_cast<int>(brush)};
        for (int i = 0; i < 20; ++i) {
            stroke.xs.push_back(-11 + 1.1f * static_cast<float>(i) + 0.01f * static_cast<float>(number));
            stroke.ys.push_back(i % 2 ? 6 : -6);
        }
        stroke.isPlain = !store.AddFinalStroke(actor, stroke);
        net.OnFinalStrokeReceived.Raise(stroke);
    }
    // The longest of these frames, in processor time.
    double SlowestFrame(int frames) {
        double slowest = 0;
        for (int i = 0; i < frames; ++i) {
            glFinish();
            const std::clock_t start = std::clock();
            loop.Step();
            glFinish();
            const double ms = 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
            if (getenv("SHOW")) printf("%.0f ", ms);
            slowest = std::max(slowest, ms);
        }
        if (getenv("SHOW")) printf("\n");
        return slowest;
    }

    NewPlayer player;
    FrameLoop loop{OpenOffscreen(1920, 1080)};
    RoomClient client{nullptr, nullptr};
    RealtimeMultiplayerService net{&client, nullptr, nullptr};
    RoomSeats seats;
    RealtimeDrawingStateStore store{seats};
    FinalDrawingAnimationPlaybackService playback;
    RemotePage page;
    std::vector<RemoteLineVisualizer*> displays;
};

void StrangersScribble(benchmark::State& state) {
    const auto brush = static_cast<LineDrawnType>(state.range(0));
    for (auto _ : state) {
        Strangers strangers;
        for (int number = 0; number < state.range(1); ++number) {
            for (const int actor : {1, 2, 3}) strangers.Scribble(actor, number, brush, 0.35f);
        }
        state.counters["arriving"] = strangers.SlowestFrame(40);
        strangers.page.camera.orthographicSize = 6;
        state.counters["zoomed"] = strangers.SlowestFrame(20);

        FinalDrawingAnimationPlan plan;
        for (int step = 0; step < 7; ++step) {
            plan.Parts.push_back({.StepIndices = {step},
                                  .Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 6}, .Duration = 1}}});
        }
        for (RemoteLineVisualizer* display : strangers.displays) {
            display->SetFinalAnimationPlan(&plan);
            display->CompleteAndPlayFinalAnimation();
        }
        state.counters["alive"] = strangers.SlowestFrame(20);
    }
}
BENCHMARK(StrangersScribble)->Args({12, 100})->Args({9, 100})->Args({1, 3000})->Iterations(1)->Repetitions(1);

const Figure kStranger[] = {
    Figure::Counter("w-arriving", "StrangersScribble/12/100/iterations:1/repeats:1", "arriving"),
    Figure::Counter("w-zoomed", "StrangersScribble/12/100/iterations:1/repeats:1", "zoomed"),
    Figure::Counter("w-alive", "StrangersScribble/12/100/iterations:1/repeats:1", "alive"),
    Figure::Counter("h-arriving", "StrangersScribble/9/100/iterations:1/repeats:1", "arriving"),
    Figure::Counter("h-zoomed", "StrangersScribble/9/100/iterations:1/repeats:1", "zoomed"),
    Figure::Counter("h-alive", "StrangersScribble/9/100/iterations:1/repeats:1", "alive"),
    Figure::Counter("p-arriving", "StrangersScribble/1/3000/iterations:1/repeats:1", "arriving"),
    Figure::Counter("p-zoomed", "StrangersScribble/1/3000/iterations:1/repeats:1", "zoomed"),
    Figure::Counter("p-alive", "StrangersScribble/1/3000/iterations:1/repeats:1", "alive"),
};

}  // namespace
}  // namespace quenrel

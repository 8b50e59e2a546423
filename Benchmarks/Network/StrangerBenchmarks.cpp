// What a member with an altered game can do to a frame of ours: it fills the page at once with what takes longest to
// paint. No frame has to draw all of that, nor what an eager child has painted.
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
        display.Construct(&playback, &page.lineTypes);
        // A brush's first stroke ever waits for the driver to compile its programs.
        for (FinalStrokeData dot : Scribble(2, LineDrawnType::StampWatercolor)) {
            if (dot.sortingOrder == 1) dot.lineType = static_cast<int>(LineDrawnType::StampHighlighter);
            dot.xs = {0, 0.1f};
            dot.ys = {0, 0};
            dot.actorNumber = kActor;
            net.OnFinalStrokeReceived.Raise(dot);
        }
        loop.StepFor(1);
    }

    // The processor time of the longest frame: while the first stroke is drawn, while all arrive, when one comes and
    // one goes below them, after a zoom, and while all of it is alive.
    double SlowestFrame(const std::vector<FinalStrokeData>& strokes) {
        DrawLive(strokes[0]);
        for (const FinalStrokeData& stroke : strokes) Receive(stroke);
        Play(30);
        FinalStrokeData lowest = strokes[0];
        lowest.sortingOrder = -1;
        Receive(lowest);
        Play(30);
        net.OnRemoveLineReceived.Raise(kActor, &received[1]);
        Play(30);
        page.camera.orthographicSize = 6;
        Play(20);
        FinalDrawingAnimationPlan plan;
        for (int step = 0; step < 10; ++step) {
            plan.Parts.push_back(
                {.StepIndices = {step},
                 .Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 6}, .Duration = 1}}});
        }
        display.SetFinalAnimationPlan(&plan);
        display.CompleteAndPlayFinalAnimation();
        Play(60);
        return slowest;
    }
    // Three times to and fro in a frame.
    void DrawLive(const FinalStrokeData& stroke) {
        net.OnBeginLineReceived.Raise({stroke.xs[0], stroke.ys[0], stroke.lineWidth, stroke.r, stroke.g, stroke.b, 1,
                                       kActor, stroke.sortingLayer, stroke.sortingOrder, stroke.stepIndex,
                                       stroke.lineType});
        for (size_t i = 1; i < stroke.xs.size(); ++i) {
            net.OnAppendLineReceived.Raise({{stroke.xs[i]}, {stroke.ys[i]}, kActor});
            if (i % 3 == 0) Play(1);
        }
        net.OnEndLineReceived.Raise(kActor);
        Play(30);
    }
    void Receive(FinalStrokeData stroke) {
        stroke.actorNumber = kActor;
        const FinalStrokeData* kept = store.AddFinalStroke(kActor, stroke);
        if (!kept) return;
        received.push_back(*kept);
        net.OnFinalStrokeReceived.Raise(received.back());
    }
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) slowest = std::max(slowest, TimeOf([&] { loop.Step(); }));
    }
    // All of it from scratch, as for a capture.
    double WholePage() {
        RenderTarget picture(1920, 1080);
        return TimeOf([&] { page.camera.Render(picture); });
    }
    static double TimeOf(auto work) {
        const std::clock_t start = std::clock();
        work();
        glFinish();
        return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    }

    static constexpr int kActor = 2;
    NewPlayer player;
    FrameLoop loop{OpenOffscreen(1920, 1080)};
    RoomClient client{nullptr, nullptr};
    RealtimeMultiplayerService net{&client, nullptr, nullptr};
    RealtimeDrawingStateStore store;
    FinalDrawingAnimationPlaybackService playback;
    RemotePage page;
    RemoteLineVisualizer& display = page.Watch(net, kActor);
    std::vector<FinalStrokeData> received;
    double slowest = 0;
};

void StrangerScribbles(benchmark::State& state) {
    for (auto _ : state) {
        const auto [eagerChild, wholePage] = [] {
            PageOfAnother page;
            const double slowest = page.SlowestFrame(RubOver(*DrawingTemplate::LoadPart("BeeAndFlower", 1)));
            return std::pair(slowest, page.WholePage());
        }();
        double slowest = 0;
        for (const auto& [count, brush] : {std::pair(1, LineDrawnType::StampWatercolor),
                                           {100, LineDrawnType::StampWatercolor},
                                           {100, LineDrawnType::StampHighlighter},
                                           {3000, LineDrawnType::Contour}}) {
            slowest = std::max(slowest, PageOfAnother().SlowestFrame(Scribble(count, brush)));
        }
        state.counters["ms"] = slowest;
        state.counters["x"] = std::max(slowest, eagerChild) / wholePage;
    }
}
BENCHMARK(StrangerScribbles)->Iterations(1)->Repetitions(1);

const std::string kScribbles = "StrangerScribbles/iterations:1/repeats:1";
const Figure kStranger[] = {
    Figure::Counter("stranger-slowest-frame", kScribbles, "ms"),
    Figure::Counter("stranger-slowest-frame-vs-whole-page", kScribbles, "x", 0.4),
};

}  // namespace
}  // namespace quenrel

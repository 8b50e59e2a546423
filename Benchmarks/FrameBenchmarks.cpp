// What a frame costs besides what it shows.
#include "Benchmarks/Figure.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Tween/Tween.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {
namespace {

struct Quiet : Component {
    void OnEnabled() override {}
};

// Half of them images on a screen.
void AddIdleNodes(int64_t count) {
    Node& screen = Node::Create("Screen");
    screen.Add<Canvas>();
    Node* parent = nullptr;
    Node* row = nullptr;
    for (int64_t i = 0; i < count; i += 2) {
        if (i % 20 == 0) {
            parent = &Node::Create("Parent");
            row = &MakeUiNode("Row", screen);
        }
        Node::Create("Child", parent).Add<Quiet>();
        MakeUiNode("Picture", *row).Add<Image>();
    }
}

void AddTweens(int count) {
    for (int i = 0; i < count; ++i) {
        Node& node = Node::Create("Moving");
        switch (i % 4) {
            case 0:
                MoveTo(node, {1, 2, 0}, 0.5f).Loops(-1, LoopMode::Yoyo);
                break;
            case 1:
                RotateTo(node, {0, 0, 30}, 0.7f).Ease(Easing::InOutSine).Loops(-1, LoopMode::Yoyo);
                break;
            case 2:
                ScaleTo(node, 1.2f, 0.3f).Ease(Easing::OutBack).Loops(-1);
                break;
            default:
                MakeSequence()
                    .Append(MoveTo(node, {0, 3, 0}, 0.4f))
                    .AppendInterval(0.1f)
                    .Append(ScaleTo(node, 2, 0.4f))
                    .Loops(-1);
        }
    }
}

void Run(benchmark::State& state, FrameLoop& loop) {
    loop.StepFor(2);  // until every buffer has its size
    const int64_t before = AllocationCount();
    for (auto _ : state) loop.Step();
    state.counters["allocations"] =
        static_cast<double>(AllocationCount() - before) / static_cast<double>(state.iterations());
}

void IdleFrame(benchmark::State& state) {
    FrameLoop loop;
    AddIdleNodes(state.range(0));
    Run(state, loop);
}
BENCHMARK(IdleFrame)->Arg(50)->Arg(5000);

void BusyFrame(benchmark::State& state) {
    FrameLoop loop;
    AddIdleNodes(5000);
    AddTweens(1000);
    Run(state, loop);
}
BENCHMARK(BusyFrame);

// Things that look at something once a frame.
void WatchfulFrame(benchmark::State& state) {
    struct Watcher : Component {
        Task<> Flow() {
            for (;;) co_await NextFrame{};
        }
        Routine Walk() {
            for (;;) co_await NextFrame{};
        }
    };
    FrameLoop loop;
    for (int i = 0; i < 100; ++i) {
        Watcher& watcher = Node::Create("Watcher").Add<Watcher>();
        RunSafe(watcher.Flow(), "Watching");
        watcher.StartRoutine(watcher.Walk());
    }
    Run(state, loop);
}
BENCHMARK(WatchfulFrame);

const Figure kFigures[] = {
    Figure::Ratio("idle-frame-5000-nodes-vs-50", "IdleFrame/5000", "IdleFrame/50", 1.2),
    Figure::Counter("frame-with-1000-tweens-and-5000-nodes", "BusyFrame", "allocations", 0),
    Figure::Microseconds("frame-with-1000-tweens-and-5000-nodes-time", "BusyFrame"),
    Figure::Counter("frame-with-100-flows-and-100-routines", "WatchfulFrame", "allocations", 0),
    Figure::Microseconds("frame-with-100-flows-and-100-routines-time", "WatchfulFrame"),
};

}  // namespace
}  // namespace quenrel

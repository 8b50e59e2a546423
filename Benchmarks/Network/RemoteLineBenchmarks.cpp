// The others' ink in a live match: a long stroke costs no more at its end than at its start, and it is there at once.
#include <GLES3/gl3.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/Network/Loopback.h"
#include "Benchmarks/Network/RemotePage.h"
#include "Benchmarks/NewPlayer.h"
#include "Benchmarks/Strokes.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"

namespace quenrel {
namespace {

// --- three opponents, whose messages are simply there ----------------------------------------------------------------

constexpr int kPoints = 4000, kStretch = 400;

struct ThreeOpponents {
    struct Cost {
        double milliseconds = 0, allocations = 0;  // of a frame
    };

    // The ink around a pen is painted anew with it. Side by side and outwards, there is about as much of that at a
    // stroke's end as at its start. In a tangle the pens begin on bare paper, and end among all three spirals.
    enum class Layout { SideBySide, Tangle };

    explicit ThreeOpponents(Layout layout) : isTangle(layout == Layout::Tangle) {
        page.camera.orthographicSize = 13.5f;
        for (const int actor : {1, 2, 3}) page.Watch(net, actor);
    }
    Vec2 PointOf(int actor, int index) const {
        return spiral[static_cast<size_t>(isTangle ? kPoints - 1 - index : index)] +
               Vec2{(isTangle ? 7.0f : 16.0f) * static_cast<float>(actor - 2), 0};
    }
    void Begin() {
        next = 1;
        ++strokes;
        for (const int actor : {1, 2, 3}) {
            const Vec2 start = PointOf(actor, 0);
            net.OnBeginLineReceived.Raise({start.x, start.y, 0.1f, 0.9f, 0.4f, 0.2f, 1, actor, "Contour", strokes, 0,
                                           static_cast<int>(LineDrawnType::Contour)});
        }
    }
    // A point a frame, in batches of two.
    Cost DrawTo(int end, int paintEvery = 1) {
        loop.paintEvery = paintEvery;
        const double frames = end - next;
        int64_t allocations = 0;
        glFinish();
        const std::clock_t start = std::clock();
        for (; next < end; ++next) {
            for (int actor = 1; actor <= 3 && next % 2 == 0; ++actor) {
                const Vec2 a = PointOf(actor, next - 1), b = PointOf(actor, next);
                net.OnAppendLineReceived.Raise({{a.x, b.x}, {a.y, b.y}, actor});
            }
            const int64_t before = AllocationCount();
            loop.Step();
            allocations += AllocationCount() - before;
        }
        glFinish();
        return {1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / frames,
                static_cast<double>(allocations) / frames};
    }
    void End() {
        for (const int actor : {1, 2, 3}) net.OnEndLineReceived.Raise(actor);
        loop.paintEvery = 1;
        loop.StepFor(1);
    }

    const bool isTangle;
    const std::vector<Vec2> spiral = Spiral(kPoints);
    NewPlayer player;
    FrameLoop loop{OpenOffscreen(1920, 1080)};
    RoomClient client{nullptr, nullptr};
    RealtimeMultiplayerService net{&client, nullptr, nullptr};
    RemotePage page;
    int next = 0, strokes = 0;
};

struct StrokeCosts {
    double early = kNoLimit, late = kNoLimit, overDry = kNoLimit, allocations = 0;
};

// Each is the best of three strokes. The third stays on the page, and the next three begin on top of it.
// Allocations are those of the third: in the first two, buffers still grow now and then.
// Lines only: a drawer cuts a stroke of stamps long before it has so many points.
StrokeCosts DrawAPage(ThreeOpponents::Layout layout) {
    ThreeOpponents room(layout);
    StrokeCosts costs;
    for (int round = 0; round < 6; ++round) {
        const bool isBare = round < 3;
        room.Begin();
        room.DrawTo(40);
        const ThreeOpponents::Cost start = room.DrawTo(kStretch);
        double& best = isBare ? costs.early : costs.overDry;
        best = std::min(best, start.milliseconds);
        if (isBare) {
            room.DrawTo(kPoints - kStretch - 40, 40);
            room.DrawTo(kPoints - kStretch);
            const ThreeOpponents::Cost end = room.DrawTo(kPoints);
            costs.late = std::min(costs.late, end.milliseconds);
            costs.allocations = std::max(start.allocations, end.allocations);
        }
        room.End();
        for (int actor = 1; actor <= 3 && round != 2; ++actor) room.net.OnRemoveLineReceived.Raise(actor, nullptr);
    }
    return costs;
}

// The middle one of five pages: a machine that gets busy or quiet halfway spoils only one of them.
void RemoteStrokesGrow(benchmark::State& state, ThreeOpponents::Layout layout) {
    for (auto _ : state) {
        std::array<StrokeCosts, 5> pages;
        for (StrokeCosts& page : pages) page = DrawAPage(layout);
        const auto middle = [&](auto figure) {
            std::ranges::sort(pages, {}, figure);
            return figure(pages[pages.size() / 2]);
        };
        state.counters["ms"] = middle([](const StrokeCosts& page) { return page.late; });
        state.counters["x"] = middle([](const StrokeCosts& page) { return page.late / page.early; });
        state.counters["times"] = middle([](const StrokeCosts& page) { return page.overDry / page.early; });
        state.counters["allocations"] = std::ranges::max(pages, {}, &StrokeCosts::allocations).allocations;
    }
}
BENCHMARK_CAPTURE(RemoteStrokesGrow, apart, ThreeOpponents::Layout::SideBySide)->Iterations(1)->Repetitions(1);
BENCHMARK_CAPTURE(RemoteStrokesGrow, tangle, ThreeOpponents::Layout::Tangle)->Iterations(1)->Repetitions(1);

// --- from the pointer to the other's page, through the server's program ----------------------------------------------

// One's own ink is there in the pointer's frame. This counts the frames that the other's comes later.
void PointerToRemoteInk(benchmark::State& state) {
    Loopback loopback;
    FrameLoop& loop = loopback.loop;
    LoopbackPlayer author(*loopback.network, loopback.server), watcher(*loopback.network, loopback.server);
    author.service.CreateRoom("Tigers", 2, "", false, "Tiger", true);
    PlayUntil(loop, [&] { return author.client.InRoom(); });
    watcher.service.JoinRoom("Tigers", "");
    PlayUntil(loop, [&] { return watcher.client.InRoom(); });

    RemotePage page;
    const Node& watched = page.Watch(watcher.service, 1).GetNode();
    auto& router = Node::Create("Router").Add<InputRouter>();
    auto& drawer = Node::Create("Drawer").Add<RealtimeLineMeshDrawer>();
    drawer.Initialize(&router, &page.camera, &author.service);
    drawer.ApplySettings(page.lineTypes.CreateRuntime(LineDrawnType::Contour, kBlack, 0.1f, LineAnimationType::None),
                         0);
    drawer.Activate();

    for (auto _ : state) {
        constexpr int kFrames = 200;
        const auto pointerIn = [](int frame) { return Vec2{100 + 8.0f * static_cast<float>(frame), 500}; };
        std::vector<double> waits;  // of each frame's place
        router.PrimaryDown.Raise(pointerIn(-1));
        for (int frame = 0; waits.size() < kFrames; ++frame) {
            if (frame == 2 * kFrames) throw std::runtime_error("The ink doesn't arrive");
            const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16'667);
            if (frame < kFrames) router.PrimaryMove.Raise(pointerIn(frame));
            loop.Step();
            const auto* ink = watched.GetBelow<LineMeshRenderer>();
            const float reached =
                ink && ink->PositionCount() ? page.camera.WorldToScreen(ink->Positions().back()).x : 0;
            for (int place = static_cast<int>(waits.size()); pointerIn(place).x <= reached + 0.5f; ++place) {
                waits.push_back((frame - place) * 1000 / 60.0);
            }
            std::this_thread::sleep_until(next);
        }
        std::ranges::sort(waits);
        state.counters["ms"] = waits[kFrames * 9 / 10];
    }
    drawer.Shutdown();
}
BENCHMARK(PointerToRemoteInk)->Iterations(1)->Repetitions(1);

const std::string kOnce = "/iterations:1/repeats:1";
const std::string kLines = "RemoteStrokesGrow/apart" + kOnce, kTangle = "RemoteStrokesGrow/tangle" + kOnce;
const Figure kFigures[] = {
    Figure::Counter("remote-lines-frame-at-the-end", kLines, "ms"),
    Figure::Counter("remote-lines-frame-at-the-end-vs-start", kLines, "x", 1.3),
    Figure::Counter("remote-lines-frame-over-dry-ones-vs-paper", kLines, "times", 1.3),
    Figure::Counter("remote-lines-frame", kLines, "allocations", 0),
    Figure::Counter("remote-tangle-frame-at-the-end", kTangle, "ms"),
    Figure::Counter("remote-tangle-frame-at-the-end-vs-start", kTangle, "x", 1.3),
    // The drawer's 20 ms for a batch, and two frames.
    Figure::Counter("remote-ink-after-the-pointer-9-in-10", "PointerToRemoteInk" + kOnce, "ms", 20 + 2000 / 60.0),
};

}  // namespace
}  // namespace quenrel

// What a stroke costs while it is drawn, and all of it at once.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Strokes.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/MeshGeometryBuffer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {
namespace {

constexpr float kBrush = 0.1f;  // visible ink

// A page with a hand that draws a spiral on it, point by point.
class Hand {
public:
    explicit Hand(int points) : _spiral(Spiral(points)) {
        const LogCapture quiet;
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
        _camera.isMain = true;
        Node::Create("DotCursor", &_drawer.GetNode()).Add<DotCursorController>();
        _drawer.Initialize(&_router, &_camera);
        const auto settings = std::make_shared<LineRuntimeSettings>();
        settings->lineColor = kBlack;
        settings->lineWidth = kBrush / kInkWidthMul;
        _drawer.ApplySettings(settings, 0);
        _drawer.Activate();
        _drawer.LineDrawn.Subscribe(&_drawer, [](const auto& line) { line->Erase(); });
        for (Vec2& point : _spiral) point = _camera.WorldToScreen(point);
    }
    void Down() {
        _router.PrimaryDown.Raise(_spiral[0]);
        _next = 1;
    }
    void Move() { _router.PrimaryMove.Raise(_spiral[_next++]); }
    void Up() {
        _router.PrimaryUp.Raise(_spiral[_next - 1]);
        World::Current().FreeDestroyed();
    }
    bool HasMore() const { return _next < _spiral.size(); }

private:
    FrameLoop _loop;
    Camera& _camera = Node::Create("Camera").Add<Camera>();
    InputRouter& _router = Node::Create("Router").Add<InputRouter>();
    LineMeshDrawer& _drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    std::vector<Vec2> _spiral;
    size_t _next = 0;
};

// The cost of twenty more points once the stroke is this long.
void MorePoints(benchmark::State& state) {
    Hand hand(static_cast<int>(state.range(0)) + 21);
    int64_t allocations = 0;
    for (auto _ : state) {
        state.PauseTiming();
        hand.Down();
        for (int64_t i = 1; i < state.range(0); ++i) hand.Move();
        const int64_t before = AllocationCount();
        state.ResumeTiming();
        while (hand.HasMore()) hand.Move();
        state.PauseTiming();
        allocations += AllocationCount() - before;
        hand.Up();
        state.ResumeTiming();
    }
    state.counters["allocations"] = static_cast<double>(allocations) / static_cast<double>(state.iterations());
}
BENCHMARK(MorePoints)->Arg(100)->Arg(800);
const Figure kLength = Figure::Ratio("stroke-point-800-vs-100", "MorePoints/800", "MorePoints/100", 1.2);
const Figure kAllocations = Figure::Counter("stroke-point-allocations", "MorePoints/800", "allocations", 0);

// --- beside other programs ---------------------------------------------------------------------------------------

double Median(std::span<double> values) {
    std::ranges::nth_element(values, values.begin() + static_cast<ptrdiff_t>(values.size() / 2));
    return values[values.size() / 2];
}

void Whole() {
    const World world;
    MeshStroke& stroke = Node::Create("Stroke").Add<MeshStroke>();
    MeshGeometryBuffer buffer;
    for (const int count : {100, 500, 1400}) {
        const std::vector<Vec2> spiral = Spiral(count);
        Anchors::SayTime("stroke_" + std::to_string(count),
                         [&] { buffer.Upload(&stroke, spiral, {.z = 10, .halfWidth = kBrush / 2}); });
    }
}

void Live() {
    Hand hand(1400);
    std::vector<double> totals, early, late;
    for (int run = 0; run < 9; ++run) {
        std::vector<double> times;
        hand.Down();
        while (hand.HasMore()) {
            const auto start = std::chrono::steady_clock::now();
            hand.Move();
            const std::chrono::duration<double, std::micro> time = std::chrono::steady_clock::now() - start;
            times.push_back(time.count());
        }
        hand.Up();
        double total = 0;
        for (const double time : times) total += time;
        totals.push_back(total / 1000);
        early.push_back(Median(std::span(times).subspan(90, 21)));
        late.push_back(Median(std::span(times).last(21)));
    }
    Anchors::Say("live_1400", Median(totals), "ms");
    Anchors::Say("live_point_100", Median(early), "us");
    Anchors::Say("live_point_1400", Median(late), "us");
}
const Anchors kWhole("stroke", Whole), kLive("stroke", Live);

}  // namespace
}  // namespace quenrel

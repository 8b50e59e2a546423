// What happens on the main thread when a stroke ends, and when a step begins.
#include "Benchmarks/Figure.h"
#include "Engine/Base/Random.h"
#include "Engine/Data/Resources.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Hints/HintShape.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"
#include "Game/GuidedDrawing/Scoring/MeshComparer.h"

namespace quenrel {
namespace {

// A flower as large as the page, whose edge takes 2,048 points.
SplineStepHost& AddShape() {
    std::vector<Knot> knots;
    // A knot every 15 degrees, by turns 4.5 and 7 units from the middle, which makes twelve
    // petals.
    for (int i = 0; i < 24; ++i) {
        const float angle = static_cast<float>(i) * kPi / 12, radius = i % 2 ? 7.0f : 4.5f;
        // At right angles to the radius, and used backwards and forwards, so that the edge passes
        // through the knot without a corner. Knot 6, at (0, 4.5), gets (-0.7, 0).
        const Vec3 along = Vec3(-std::sin(angle), std::cos(angle)) * 0.7f;
        knots.push_back({Vec3(std::cos(angle), std::sin(angle)) * radius, -along, along});
    }
    Node& node = Node::Create("Step");
    node.Add<SplineContainer>().splines.emplace_back(std::move(knots), true);
    auto& host = node.Add<SplineStepHost>();
    host.mode = UnifiedSplineHintMode::Mesh;
    return host;
}

std::vector<std::shared_ptr<DrawnLine>> Scribbles(int64_t count) {
    // Seeded anew in each call, so that runs with 5 and with 100 strokes begin with the same
    // numbers.
    Random::Seed(1);
    std::vector<std::shared_ptr<DrawnLine>> lines;
    for (int64_t i = 0; i < count; ++i) {
        // A random walk: it starts at most 4 units from the middle on each axis and moves by up to
        // 0.1 on each axis per point.
        std::vector<Vec3> points{{Random::Range(-4.0f, 4.0f), Random::Range(-4.0f, 4.0f)}};
        while (points.size() < 300) {
            points.push_back(points.back() + Vec3(Random::Range(-0.1f, 0.1f), Random::Range(-0.1f, 0.1f)));
        }
        lines.push_back(DrawnLine::FromMeshStroke(&Node::Create("Stroke").Add<MeshStroke>()));
        lines.back()->SetSnapshotFromPoints(points, 0.49f, kBlack, {});
    }
    return lines;
}

// The same stroke, drawn and undone, after so many others.
void ScoreFilledStep(benchmark::State& state) {
    FrameLoop loop;
    IHintReferenceSource* shape = AddShape().GetReferenceSource();
    ReferenceCache cache(15);
    MeshComparer comparer(&cache);
    std::vector<std::shared_ptr<DrawnLine>> lines = Scribbles(state.range(0));
    // The first scribble, which doesn't depend on the count, becomes the last. So it is the same
    // stroke that comes and goes, whether 4 or 99 others lie before it.
    std::swap(lines.front(), lines.back());
    const std::vector<std::shared_ptr<DrawnLine>> before(lines.begin(), lines.end() - 1);
    // Scored once off the clock, so that the first pass doesn't pay for meeting the earlier
    // strokes and the shape.
    comparer.Calculate(before, shape);
    for (auto _ : state) {
        benchmark::DoNotOptimize(comparer.Calculate(lines, shape));
        benchmark::DoNotOptimize(comparer.Calculate(before, shape));
    }
}
BENCHMARK(ScoreFilledStep)->Arg(5)->Arg(100);

// A hint that nobody prepared; its triangles are made by workers meanwhile.
void ShowFilledHint(benchmark::State& state) {
    FrameLoop loop;
    Resources::Open("Resources");
    for (auto _ : state) {
        state.PauseTiming();
        // A new host for each pass, so that none has been rendered before.
        SplineStepHost& host = AddShape();
        state.ResumeTiming();
        host.Render(0);
        state.PauseTiming();
        // The wait for the workers is off the clock. What counts is the main thread's share: the
        // call of Render and the step of the routines after it.
        FinishBackgroundWork();
        state.ResumeTiming();
        World::Current().Routines().Step();
        state.PauseTiming();
        // Cleared away off the clock, or the shapes of 200 passes would pile up in the world.
        host.GetNode().Destroy();
        loop.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(ShowFilledHint)->Iterations(200);

void MakeHintTriangles(benchmark::State& state) {
    FrameLoop loop;
    // Made once, so that the loop times nothing but the triangles, as the yardstick for
    // ShowFilledHint.
    const Spline& spline = AddShape().GetReferenceSplines()->splines[0];
    for (auto _ : state) benchmark::DoNotOptimize(HintShape::Of(spline, 0.08f));
}
BENCHMARK(MakeHintTriangles);

const Figure kFigures[] = {
    Figure::Ratio("score-filled-step-100th-stroke-vs-5th", "ScoreFilledStep/100", "ScoreFilledStep/5", 2),
    Figure::Microseconds("score-filled-step-100th-stroke", "ScoreFilledStep/100"),
    // Well below 2 ms on a slow phone too.
    Figure::Ratio("show-filled-hint-vs-making-its-triangles", "ShowFilledHint/iterations:200", "MakeHintTriangles",
                  0.5),
    Figure::Microseconds("show-filled-hint", "ShowFilledHint/iterations:200"),
};

}  // namespace
}  // namespace quenrel

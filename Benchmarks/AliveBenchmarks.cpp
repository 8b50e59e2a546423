// What it costs that a drawing moves: a finished one, and strokes with an effect.
#include "Benchmarks/Figure.h"
#include "Benchmarks/Strokes.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Material.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/Effects/PostProcessManager.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {
namespace {

constexpr int kStrokes = 300, kParts = 5, kFading = 2;

DrawnStepsContainer& DrawPicture() {
    Node::Create("Camera").Add<Camera>().isMain = true;
    auto& container = Node::Create("DrawnStepsRoot").Add<DrawnStepsContainer>();
    const auto ink = Material::Make(Shader::Ink);
    for (int i = 0; i < kStrokes; ++i) {
        auto& stroke = Node::Create("Stroke", container.GetOrCreateStepRoot(i % kParts)).Add<LineMeshRenderer>();
        stroke.SetMaterial(ink);
        stroke.SetSortingOrder(100 * (i % kParts) + i / kParts);  // step by step, as in the game
        std::vector<Vec3> points;
        const Vec2 place{static_cast<float>(i % 20) * 0.8f - 7.6f, static_cast<float>(i / 20) * 0.6f - 4.2f};
        for (const Vec2 point : Spiral(100, static_cast<uint32_t>(i))) points.push_back(point * 0.4f + place);
        stroke.SetPositions(points);
        stroke.Rebuild();
    }
    return container;
}

FinalDrawingAnimationPlan MakePlan() {
    FinalDrawingAnimationPlan plan;
    for (int i = 0; i < kParts; ++i) {
        FinalDrawingAnimationPartPlan& part = plan.Parts.emplace_back();
        part.StepIndices = {i};
        part.Motions = {{.MotionType = FinalMotionType::Rotate, .To = {0, 0, 6}, .Duration = 1.2f}};
        if (i >= kFading) continue;
        part.Motions.push_back(
            {.MotionType = FinalMotionType::Alpha, .From = {1, 0, 0}, .To = {0.4f, 0, 0}, .Duration = 1});
    }
    return plan;
}

// The same strokes, redrawn in every frame: without and with a life of their own.
void PictureFrame(benchmark::State& state) {
    FrameLoop loop(OpenOffscreen(1280, 720));
    DrawnStepsContainer& container = DrawPicture();
    const FinalDrawingAnimationPlan plan = MakePlan();
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> handle;
    if (state.range(0)) handle = FinalDrawingAnimationPlaybackService().TryStart(&container, &plan);
    loop.StepFor(0.2);
    float nudge = 0;
    for (auto _ : state) {
        if (!handle) container.GetNode().SetPosition({nudge = 1e-4f - nudge, 0});
        loop.Step();
    }
}
BENCHMARK(PictureFrame)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);
const Figure kAlive = Figure::Ratio("alive-picture-vs-redrawn", "PictureFrame/1", "PictureFrame/0", 1.2);

// Strokes that move as one picture cost no more when they are longer.
void MovingFrame(benchmark::State& state) {
    FrameLoop loop(OpenOffscreen(640, 360));
    Node::Create("Camera").Add<Camera>().isMain = true;
    Node& part = Node::Create("Part");
    const auto ink = Material::Make(Shader::Ink);
    for (int i = 0; i < 30; ++i) {
        auto& stroke = Node::Create("Stroke", &part).Add<LineMeshRenderer>();
        stroke.SetMaterial(ink);
        const std::vector<Vec2> spiral = Spiral(static_cast<int>(state.range(0)), static_cast<uint32_t>(i));
        std::vector<Vec3> points;
        for (const Vec2 point : spiral) points.push_back(point * (4 / spiral.back().Length()));
        stroke.SetPositions(points);
        stroke.Rebuild();
    }
    float angle = 0;
    const auto turn = [&] {
        part.SetLocalRotation(Quat::AboutZ(angle += 0.1f));
        loop.Step();
    };
    for (int i = 0; i < 60; ++i) turn();
    for (auto _ : state) turn();
}
BENCHMARK(MovingFrame)->Arg(500)->Arg(4000)->Iterations(60);
const Figure kMoving = Figure::Ratio("moving-frame-long-strokes-vs-short", "MovingFrame/4000/iterations:60",
                                     "MovingFrame/500/iterations:60", 3);

// So many scribbles all over a neon picture, in a step whose lines wave.
void ScribbledFrame(benchmark::State& state) {
    FrameLoop loop(OpenOffscreen(1920, 1080));
    auto& camera = Node::Create("Camera").Add<Camera>();
    camera.isMain = true;
    PostProcessManager::EnableNeonEffects(&camera);
    LineRuntimeSettings neon;
    neon.lineType = LineDrawnType::NeonLine;
    neon.lineMaterial = Material::Make(Shader::Neon);
    neon.lineColor = {0.3f, 0.8f, 1, 1};
    neon.lineWidth = 0.14f;
    neon.animationType = LineAnimationType::WaveAnimator;
    for (int i = 0; i < state.range(0); ++i) {
        auto& stroke = Node::Create("Scribble").Add<LineMeshRenderer>();
        stroke.ApplySettings(neon, i);
        std::vector<Vec3> points;
        const Vec2 place{static_cast<float>(i % 5) * 2.5f - 5, static_cast<float>(i / 5 % 4) * 1.5f - 2.5f};
        for (const Vec2 point : Spiral(600, static_cast<uint32_t>(i))) points.push_back(point + place);
        stroke.SetPositions(points);
        stroke.Rebuild();
        MeshLineAnimatorFactory::Attach(stroke.Stroke(), neon);
    }
    loop.StepFor(0.5);
    for (auto _ : state) loop.Step();
}
BENCHMARK(ScribbledFrame)->Arg(20)->Arg(40)->Iterations(30)->MeasureProcessCPUTime();
const Figure kScribbled[] = {
    Figure::Ratio("waving-frame-40-scribbles-vs-20", "ScribbledFrame/40/iterations:30/process_time",
                  "ScribbledFrame/20/iterations:30/process_time", 1.3),
    Figure::Microseconds("waving-frame-40-scribbles", "ScribbledFrame/40/iterations:30/process_time"),
};

}  // namespace
}  // namespace quenrel

// The battle's pen keeps up however long the stroke is.
#include "Benchmarks/Figure.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/DadiZaze/Battle/SimpleLineInput.h"
#include "Game/DrawScripts/Input/InputRouter.h"

namespace quenrel {
namespace {

// The cost of twenty more points once the stroke is this long.
void MoreBattlePoints(benchmark::State& state) {
    const FrameLoop loop;
    auto& camera = Node::Create("Camera").Add<Camera>();
    auto& router = Node::Create("Router").Add<InputRouter>();
    auto& input = Node::Create("Input").AddAsleep<SimpleLineInput>();
    input.inputRouter = router;
    input.Init(&camera);
    input.GetNode().Wake();

    const auto before = static_cast<size_t>(state.range(0));
    std::vector<Vec2> pixels;
    for (size_t i = 0; i < before + 20; ++i) {  // round and round, so that every point turns as much as the others
        const float angle = 0.03f * static_cast<float>(i);
        pixels.push_back(camera.WorldToScreen(Vec2(std::cos(angle), std::sin(angle)) * 2));
    }
    for (auto _ : state) {
        state.PauseTiming();
        router.PrimaryDown.Raise(pixels[0]);
        World::Current().FreeDestroyed();
        for (size_t i = 1; i < before; ++i) router.PrimaryMove.Raise(pixels[i]);
        state.ResumeTiming();
        for (size_t i = before; i < pixels.size(); ++i) router.PrimaryMove.Raise(pixels[i]);
    }
}
BENCHMARK(MoreBattlePoints)->Arg(100)->Arg(3000)->Iterations(500);
const Figure kLength = Figure::Ratio("battle-point-3000-vs-100", "MoreBattlePoints/3000/iterations:500",
                                     "MoreBattlePoints/100/iterations:500", 1.2);

}  // namespace
}  // namespace quenrel

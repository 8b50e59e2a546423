// What the avatar costs the first menu, and what a part costs that was never seen before.
#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Graphics/Cutout.h"
#include "Game/App/GameApp.h"
#include "Game/Avatar/Service/AvatarService.h"

namespace quenrel {
namespace {

struct NoCatalogue : IAvatarRuntimeCatalogProvider {
    const AvatarRuntimeCatalog* GetCatalog() override { return nullptr; }
};

// The main thread's time from a new player's start until the menu is painted, without an avatar (0) and with one (1).
void FirstMenu(benchmark::State& state) {
    for (auto _ : state) {
        const NewPlayer player;
        GameApp game(OpenOffscreen(1920, 1080), [&](Container& services) {
            if (state.range(0) == 0) services.Single<IAvatarRuntimeCatalogProvider, NoCatalogue>();
        });
        int frames = 0;
        for (; !World::Current().FindNode("GroupView_Animals") && frames < 600; ++frames) game.loop.Step();
        FrameLoop::ReadPixel(0, 0);
        state.counters["frames"] = frames;
    }
}
BENCHMARK(FirstMenu)->Arg(0)->Arg(1)->Iterations(2)->Repetitions(15);
const Figure kFirstMenu = Figure::Ratio("first-menu-with-avatar-vs-without", "FirstMenu/1/iterations:2/repeats:15",
                                        "FirstMenu/0/iterations:2/repeats:15", 1.15);

// As large as in the editor. It is drawn within the frame of the tap.
void DrawHair(benchmark::State& state) {
    const NewPlayer player;
    const GameApp game(nullptr);
    for (auto _ : state) {
        const auto hair = std::static_pointer_cast<Cutout>(Sprite::Load("Avatar/Hair_Back/afro"));
        benchmark::DoNotOptimize(hair->Now(hair->Size() * 0.6f));
    }
}
BENCHMARK(DrawHair);
const Figure kHair = Figure::Microseconds("avatar-large-part-drawn", "DrawHair");

}  // namespace
}  // namespace quenrel

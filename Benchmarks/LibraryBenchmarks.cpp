// The sketchbook's work while the player waits, and a menu with far more groups than there are.
#include <malloc.h>
#include <time.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Async/Workers.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Graphics/Texture.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/DrawingLibrary/Menu/MainMenuMediator.h"
#include "Game/DrawingLibrary/Saving/DrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/GuidedDrawing/Session/Step.h"
#include "Game/Infrastructure/Assets/PathProvider.h"

namespace quenrel {
namespace {

// --- saving ----------------------------------------------------------------------------------------------------------

struct WhitePictures : IImageGenerator {
    Task<std::shared_ptr<Texture>> GeneratePreviewAsync(std::vector<std::shared_ptr<DrawnLine>>, bool,
                                                        CancelToken) override {
        return FromResult(Texture::From(Bitmap(256, 256, {255, 255, 255, 255})));
    }
    Task<std::string> GenerateImageForShareAsync(std::vector<std::shared_ptr<DrawnLine>>, bool, CancelToken) override {
        return FromResult(std::string());
    }
    void Initialize(IPathProvider*) override {}
};

void AddStrokes(Step& step, int strokes, int points) {
    const auto settings = std::make_shared<LineRuntimeSettings>();
    settings->lineWidth = 0.1f;
    std::vector<Vec3> spiral;
    for (int i = 0; i < strokes; ++i) {
        spiral.clear();
        for (int p = 0; p < points; ++p) {
            const float turn = 0.05f * static_cast<float>(p + i);
            spiral.push_back({turn * std::cos(turn) * 0.1f, turn * std::sin(turn) * 0.1f, 10});
        }
        const auto stroke = DrawnLine::FromMeshStroke(&Node::Create("Stroke").Add<MeshStroke>());
        stroke->SetSnapshotFromPoints(spiral, 0.14f, kBlack, {});
        stroke->EndMs = i + 1;
        step.Lines.push_back({stroke, settings, 0});
    }
}

double MainThreadMilliseconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) / 1e6;
}

// All that the main thread does from the finished drawing to its place in the list, but for the picture itself.
void SaveDrawing(benchmark::State& state) {
    const TemporaryFolder folder;
    Files::UseFolders(folder, folder);
    FrameLoop loop;
    Step step(nullptr, 0);
    AddStrokes(step, 500, 500);
    WhitePictures pictures;
    PathProvider paths;
    paths.Initialize();
    DrawingSaveService store(&pictures, &paths);
    store.Initialize();
    DrawingSnapshotService snapshots;
    double longest = 0, idle = 1e9;
    for (int i = 0; i < 20; ++i) {
        const double start = MainThreadMilliseconds();
        loop.Step();
        idle = std::min(idle, MainThreadMilliseconds() - start);
    }
    for (auto _ : state) {
        double spent = 0;
        const auto spend = [&](auto work) {
            const double start = MainThreadMilliseconds();
            work();
            spent += MainThreadMilliseconds() - start;
        };
        const auto frame = [&] {
            FinishBackgroundWork();
            spend([&] { loop.Step(); });
            spent -= idle;
        };
        Task<DrawingData> snapshot;
        Task<bool> saved;
        spend([&] { snapshot = snapshots.BuildSnapshotAsync({&step}, {}); });
        while (!snapshot.IsDone()) frame();
        spend([&] {
            saved = store.SaveDrawingAsync("", snapshot.Result(), step.GetDrawnLines(), {}, 1, false, {});
            snapshot = {};
        });
        while (!saved.IsDone()) frame();
        if (!saved.Result()) state.SkipWithError("not saved");
        longest = std::max(longest, spent);
    }
    state.counters["ms"] = longest;
    Files::UseFolders("", "");
}
BENCHMARK(SaveDrawing)->Iterations(5);

// --- the menu --------------------------------------------------------------------------------------------------------

// As many groups as wanted, each with a picture from the real catalogue.
class ManyGroups : public IDrawingDataService {
public:
    explicit ManyGroups(int64_t count) {
        const std::pair<const char*, const char*> pictures[] = {
            {"Animals", "Lion"}, {"Cats", "BoxCat"}, {"Flowers", "Tulip"}, {"Space", "Ufo"}, {"Easter", "EasterChick"}};
        for (int64_t i = 0; i < count; ++i) {
            const auto& [group, drawing] = pictures[i % std::size(pictures)];
            _groups.push_back({.groupId = group, .previewItems = {{.drawingId = drawing}}});
        }
    }
    void Load() override {}
    std::vector<const PreviewGroupConfig*> GetAllGroups() const override {
        std::vector<const PreviewGroupConfig*> groups;
        for (const PreviewGroupConfig& group : _groups) groups.push_back(&group);
        return groups;
    }
    const PreviewGroupConfig* GetGroupById(const std::string&) const override { return nullptr; }
    std::vector<const MultiplayerDrawingConfig*> GetAllMultiplayerDrawings() const override { return {}; }
    const MultiplayerDrawingConfig* GetMultiplayerDrawingById(const std::string&) const override { return nullptr; }
    std::optional<DrawingPreviewInfo> TryGetDrawingPreviewInfo(const std::string&) const override { return {}; }

private:
    std::vector<PreviewGroupConfig> _groups;
};

// The real menu off screen, with so many groups.
struct Menu {
    explicit Menu(int64_t groups)
        : game(OpenOffscreen(640, 360), [groups](Container& services) {
              services.Single<IDrawingDataService>(
                  [groups](Container&) { return std::make_unique<ManyGroups>(groups); });
          }) {
        game.loop.StepFor(1);
        mediator = World::Current().Find<MainMenuMediator>();
        hidden = mediator->GetNode().GetBelow<ScrollView>()->Content()->Size().y - 1080;
    }
    void ScrollTo(float offset) {
        mediator->SetScrollPosition(1 - offset / hidden);
        game.loop.Step();
    }
    void ToTheEndAndBack() {
        for (float offset = 0; offset < hidden; offset += 2000) ScrollTo(offset);
        ScrollTo(0);
        game.loop.StepFor(1);
    }
    GameApp game;
    Ref<MainMenuMediator> mediator;
    float hidden;
};

// Frames of a list that moves 40 units in each, as under a quick finger.
void ScrollMenu(benchmark::State& state) {
    const NewPlayer player;
    Menu menu(state.range(0));
    float offset = 0;
    const auto scroll = [&] { menu.ScrollTo(std::fmod(offset += 40, menu.hidden)); };
    for (int i = 0; i < 60; ++i) scroll();
    for (auto _ : state) scroll();
}
BENCHMARK(ScrollMenu)->Arg(50)->Arg(1000)->Iterations(100);

void MenuMemory(benchmark::State& state) {
    const NewPlayer player;
    Menu menu(1000);
    menu.ToTheEndAndBack();
    const auto used = [] { return static_cast<double>(mallinfo2().uordblks) / (1 << 20); };
    const double before = used();
    for (auto _ : state) menu.ToTheEndAndBack();
    state.counters["MiB"] = used() - before;
}
BENCHMARK(MenuMemory)->Iterations(1);

const Figure kFigures[] = {
    Figure::Counter("save-500-strokes-of-500-points-main-thread", "SaveDrawing/iterations:5", "ms", 4),
    Figure::Ratio("scroll-menu-1000-groups-vs-50", "ScrollMenu/1000/iterations:100", "ScrollMenu/50/iterations:100",
                  1.2),
    Figure::Microseconds("scroll-menu-1000-groups", "ScrollMenu/1000/iterations:100"),
    Figure::Counter("memory-after-scrolling-1000-groups", "MenuMemory/iterations:1", "MiB", 1),
};

}  // namespace
}  // namespace quenrel

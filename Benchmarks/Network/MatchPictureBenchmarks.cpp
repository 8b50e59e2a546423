// The sketchbook's picture of a match in which children have put on all the paint they could. It is taken while the
// result comes alive, so no frame has to do much of it.
#include <GLES3/gl3.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Engine/Graphics/Texture.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/DrawingLibrary/Saving/IDrawingSaveService.h"
#include "Game/DrawingLibrary/Saving/ImageGenerator.h"
#include "Game/GuidedDrawing/Templates/ContentCatalog.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMatchSaver.h"
#include "Game/Services/Device/DevicePerformanceManager.h"
#include "Game/Testing/RubbedPart.h"

namespace quenrel {
namespace {

// Takes the picture and writes nothing.
struct PictureTaker : IDrawingSaveService {
    void Initialize() override {}
    Task<bool> SaveDrawingAsync(std::string, DrawingData, std::vector<std::shared_ptr<DrawnLine>> lines, SavedDuration,
                                float, bool neon, CancelToken ct, std::string) override {
        // Success means that an image came out; the name, duration and other details of the
        // drawing are ignored.
        co_return co_await images.GeneratePreviewAsync(std::move(lines), neon, ct) != nullptr;
    }
    std::vector<DrawingMetadata> GetSavedDrawings() const override { return {}; }
    std::optional<FullDrawingData> LoadDrawing(const std::string&) override { return {}; }
    void DeleteDrawing(const std::string&) override {}
    std::optional<DrawingMetadata> TryGetDrawingMetadata(const std::string&) const override { return {}; }

    ImageGenerator images;
};

struct NoBanners : IAppNotificationService {
    void Enqueue(AppNotification) override {}
    void NotifyShown() override {}
    void Clear() override {}
    void DropWaiting(std::string_view) override {}
};

// Goes over both parts of the template `times` times, alternating between them: 1 gives parts 0
// and 1, 4 gives eight rounds in the order 0, 1, 0, 1 and so on.
DrawingData RubbedOver(int times, bool neon) {
    DrawingData drawing{.Neon = neon};
    for (int part = 0; part < 2 * times; ++part) {
        for (const FinalStrokeData& stroke : RubOver(*DrawingTemplate::LoadPart("BeeAndFlower", part % 2))) {
            LineDataForSave& saved = drawing.Lines.emplace_back();
            saved.LineWidth = stroke.lineWidth * kInkWidthMul;
            saved.LineColor = {stroke.r, stroke.g, stroke.b};
            saved.LineType = neon ? LineDrawnType::NeonLine : LineDrawnType::StampWatercolor;
            // The new line is already in the list, so the orders run from 1 upwards and later
            // strokes lie above earlier ones.
            saved.SortingOrder = static_cast<int>(drawing.Lines.size());
            for (size_t i = 0; i < stroke.xs.size(); ++i) saved.Points.push_back({stroke.xs[i], stroke.ys[i]});
        }
    }
    return drawing;
}

// Members are declared in the order in which they need each other: the saver at the end points to
// the taker, banners and line types, which therefore outlive it. The constructor's body runs only
// after all of them exist.
struct Sketchbook {
    Sketchbook() {
        GameApp::OpenResources();
        GameApp::AddComponentTypes();
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
    }
    struct Milliseconds {
        double longest = 0, all = 0;
    };
    Milliseconds Save(DrawingData drawing) {
        Milliseconds frames;
        Task<> saved;
        // Runs one piece of work and adds its processor time to the totals. Steps of 4 and 6 ms
        // leave a longest of 6 and a sum of 10.
        const auto measure = [&](auto work) {
            const std::clock_t start = std::clock();
            work();
            // Waits for the drawing commands issued so far, so that their cost falls into this
            // step and not into a later one.
            glFinish();
            const double spent = 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
            frames = {std::max(frames.longest, spent), frames.all + spent};
        };
        // The call itself is measured too, since it may do work before it first waits. The drawing
        // is handed over as a finished task, so no time goes into waiting for it.
        measure([&] { saved = saver.SaveUnfinishedAsync(FromResult(std::optional(std::move(drawing))), {}); });
        while (!saved.IsDone()) measure([&] { loop.Step(); });
        return frames;
    }

    NewPlayer player;
    FrameLoop loop{OpenOffscreen(1920, 1080)};
    ContentCatalog catalog;
    AssetProvider assets{&catalog};
    LineTypeSettingsService lineTypes{&assets};
    PictureTaker taker;
    NoBanners banners;
    RealtimeMatchSaver saver{&taker, &banners, &lineTypes};
};

void MatchPicture(benchmark::State& state) {
    const bool neon = state.range(0) != 0;
    for (auto _ : state) {
        Sketchbook book;
        // Its result is dropped. One round is enough here, as it has the same line type as the
        // four rounds measured next.
        book.Save(RubbedOver(1, neon));  // the driver compiles its programs
        const auto [longest, all] = book.Save(RubbedOver(4, neon));
        state.counters["ms"] = longest;
        // The slowest step's share of the whole: ten equal steps give 0.1, and a single step that
        // does everything gives 1.
        state.counters["x"] = longest / all;
    }
}
BENCHMARK(MatchPicture)->Arg(0)->Arg(1)->Iterations(1);

// The names must match the registered benchmark, its argument (0 for watercolor, 1 for neon) and
// its iterations. A share of at most 0.15 takes at least seven steps, since six equal ones would
// each have about 0.167.
const Figure kPicture[] = {
    Figure::Counter("match-picture-slowest-frame", "MatchPicture/0/iterations:1", "ms"),
    Figure::Counter("match-picture-slowest-frame-vs-all", "MatchPicture/0/iterations:1", "x", 0.15),
    Figure::Counter("match-picture-neon-slowest-frame", "MatchPicture/1/iterations:1", "ms"),
    Figure::Counter("match-picture-neon-slowest-frame-vs-all", "MatchPicture/1/iterations:1", "x", 0.15),
};

}  // namespace
}  // namespace quenrel

// A full sketchbook, and replays of crowded pages, in the real game off screen.
#include <malloc.h>

#include "Benchmarks/Figure.h"
#include "Benchmarks/NewPlayer.h"
#include "Benchmarks/Strokes.h"
#include "Game/App/GameApp.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookHUD.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/Infrastructure/States/StateMachine.h"

namespace quenrel {
namespace {

// --- the sketchbook --------------------------------------------------------------------------------------------------

void WriteDrawings(int64_t count) {
    // Twenty pixels to a unit around the middle: the point (1, -2) is painted at (148, 88). A
    // point 6.4 units or more to the right would miss the picture.
    Bitmap picture(256, 256, {255, 255, 255, 255});
    for (const Vec2 point : Spiral(2000)) {
        picture.At(128 + static_cast<int>(point.x * 20), 128 + static_cast<int>(point.y * 20)) = {35, 43, 122, 255};
    }
    const std::string png = EncodePng(picture);
    DrawingCollection list;
    // Previews and list are written, but not the .json files that the entries name: enough to look
    // at the list, not to open a drawing.
    for (int64_t i = 0; i < count; ++i) {
        const std::string id = std::to_string(i);
        list.Drawings.push_back({.Id = id, .FileName = id + ".json", .PreviewFileName = id + "_preview.png"});
        Files::WriteAtomically(Files::DataFolder() / list.Drawings.back().PreviewFileName, png, Survives::Kill);
    }
    Files::WriteAtomically(Files::DataFolder() / "drawing_list.json", JsonConvertor::SerializeObject(list));
}

// The members are built before the constructor's body runs, so the drawings go into the folder
// that player has set up, and they are there before the sketchbook's state is entered.
struct OpenSketchbook {
    explicit OpenSketchbook(int64_t drawings) {
        WriteDrawings(drawings);
        game.loop.StepFor(0.2);
        game.services.Get<StateMachine>().Enter<SketchbookState>();
        game.loop.StepFor(1);
        hud = World::Current().Find<SketchbookHUD>();
        // How far the list can scroll, in units of the interface, not in the 360 pixels of the
        // target. ScrollTo divides by it, so the content has to be taller than 1080.
        hidden = hud->GetNode().GetBelow<ScrollView>()->Content()->Size().y - 1080;
    }
    // The position runs from 1 at the top to 0 at the end: with 2000 units hidden, an offset of
    // 500 gives 0.75.
    void ScrollTo(float offset) {
        hud->SetScrollPosition(1 - offset / hidden);
        game.loop.Step();
    }
    void FlingThrough(float length) {
        for (float offset = 0; offset < length; offset += 300) ScrollTo(offset);
        ScrollTo(0);
        game.loop.StepFor(1);
    }
    // Stands before game because members are built in this order: the game must find its folder
    // and its luck already set.
    NewPlayer player;
    GameApp game{OpenOffscreen(640, 360)};
    Ref<SketchbookHUD> hud;
    float hidden;
};

// Frames of a list that moves 100 units in each, to its end and back.
void FlingSketchbook(benchmark::State& state) {
    OpenSketchbook book(state.range(0));
    // Starts at hidden so that the first frame is at offset 100 and not at the end. With 1000
    // units hidden the offsets climb from 100 to 1000, then fall to 0 and climb again.
    float way = book.hidden;
    for (auto _ : state) book.ScrollTo(std::abs(std::fmod(way += 100, 2 * book.hidden) - book.hidden));
}
BENCHMARK(FlingSketchbook)->Arg(100)->Arg(1000)->Iterations(300);

void SketchbookMemory(benchmark::State& state) {
    OpenSketchbook book(1000);
    book.FlingThrough(3000);  // until the pool has all its cards
    // Blocks mapped on their own, as large ones are, are counted apart from the rest of the heap,
    // hence the sum.
    const auto used = [] { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20); };
    const double before = used();
    for (auto _ : state) book.FlingThrough(book.hidden);
    state.counters["MiB"] = used() - before;
}
BENCHMARK(SketchbookMemory)->Iterations(1);

// --- replays ---------------------------------------------------------------------------------------------------------

// The same scribble of 200 points all over the page.
struct Replay {
    explicit Replay(int strokes) {
        FullDrawingData drawing;
        for (int i = 0; i < strokes; ++i) {
            LineDataForSave line{.LineWidth = 0.14f,
                                 .LineColor = kBlack,
                                 .LineType = LineDrawnType::Contour,
                                 .SortingOrder = i,
                                 .SortingLayerName = "Contour"};
            // Twenty columns and fifteen rows: stroke 47 goes to column 7, row 2, at (-2.5, -3.6).
            // After 300 strokes the places repeat.
            const Vec2 place{static_cast<float>(i % 20) - 9.5f, static_cast<float>(i / 20 % 15) * 0.7f - 5};
            for (const Vec2 point : Spiral(200)) line.Points.push_back(point + place);
            drawing.Data.Lines.push_back(std::move(line));
        }
        game.loop.StepFor(2);
        game.services.Get<StateMachine>().Enter<DrawingReplayState>(std::move(drawing));
        game.loop.StepUntil([] { return World::Current().Find<DrawingReplay>(); });
    }
    static Node& Root() { return *World::Current().FindNode("ReplayLocalRoot"); }
    void RunUntilStroke(size_t number) {
        const Node& step = *Root().Children()[0];
        game.loop.StepUntil([&] { return step.Children().size() >= number; }, 1000);
    }
    NewPlayer player;
    GameApp game{OpenOffscreen(1280, 720)};
};

// The frames of five strokes and their pauses, up to the given one.
void ReplayFrame(benchmark::State& state) {
    Replay replay(301);
    const auto stroke = static_cast<size_t>(state.range(0));
    replay.game.loop.paintEvery = 100;
    // For 300 it hurries to stroke 294 with few frames painted, then paints all of them up to 296,
    // where the clock starts. The numbers are unsigned, so an argument below 6 would wrap round.
    replay.RunUntilStroke(stroke - 6);
    replay.game.loop.paintEvery = 1;
    replay.RunUntilStroke(stroke - 4);
    for (auto _ : state) replay.game.loop.Step();
}
BENCHMARK(ReplayFrame)->Arg(10)->Arg(300)->Iterations(150)->MeasureProcessCPUTime();

// From the tap to the finished frame; against a frame in which all of that page is drawn anew.
void SkipReplay(benchmark::State& state) {
    Replay replay(1000);
    const auto skip = [] { World::Current().Find<DrawingReplay>()->SkipButtonClick.Raise(); };
    // One skip off the clock, so that both arguments start from a page already skipped to its end.
    skip();
    replay.game.loop.Step();
    float nudge = 0;
    for (auto _ : state) {
        // The nudge alternates between 0.0001 and 0: the root has a new position in each frame,
        // yet doesn't drift away.
        state.range(0) ? skip() : Replay::Root().SetPosition({nudge = 1e-4f - nudge, 0});
        replay.game.loop.Step();
    }
}
BENCHMARK(SkipReplay)->Arg(0)->Arg(1)->Iterations(3)->MeasureProcessCPUTime();

// The names are put together by the library from function, argument, iterations and kind of time.
// Whoever changes a registration above has to change them here too.
const Figure kFigures[] = {
    Figure::Ratio("fling-sketchbook-1000-drawings-vs-100", "FlingSketchbook/1000/iterations:300",
                  "FlingSketchbook/100/iterations:300", 1.3),
    Figure::Microseconds("fling-sketchbook-1000-drawings", "FlingSketchbook/1000/iterations:300"),
    Figure::Counter("memory-after-flinging-sketchbook", "SketchbookMemory/iterations:1", "MiB", 1),
    Figure::Ratio("replay-frame-at-stroke-300-vs-10", "ReplayFrame/300/iterations:150/process_time",
                  "ReplayFrame/10/iterations:150/process_time", 1.3),
    Figure::Microseconds("replay-frame-at-stroke-300", "ReplayFrame/300/iterations:150/process_time"),
    Figure::Ratio("replay-skip-1000-strokes-vs-redraw", "SkipReplay/1/iterations:3/process_time",
                  "SkipReplay/0/iterations:3/process_time", 3),
    Figure::Microseconds("replay-skip-1000-strokes", "SkipReplay/1/iterations:3/process_time"),
};

}  // namespace
}  // namespace quenrel

// What the UI costs at rest and while a list is scrolled, and what a new text costs.
#include "Benchmarks/Figure.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Passes/UiPainter.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Text/TextPicture.h"
#include "Engine/UI/UiTypes.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {
namespace {

// The UI's part of a frame, up to what is handed over to be drawn.
void Frame() {
    Pointer::Update();
    Canvas::UpdateAll();
    UiPainter::Paint();
}

constexpr char kList[] = R"(<node><Canvas/><node rect="inset 440 40 0 0"><ScrollView/><node name="Viewport">
    <node name="Content" rect="top wide 0 0"><GridLayout cellSize="336 346" spacing="32 26"/><FitContent/></node>
    </node></node></node>)";
constexpr char kTile[] = R"(<node><Card radius="44" pool="10"/><Button/>
    <node rect="inset 18 18 18 76"><Card line="0" pool="0" radius="30" paint="#C4F1D2"/><node rect="half"><Image/></node></node>
    <node rect="bottom wide 22 68 0 8"><Label text="Elephant" size="36"/></node>
    <node rect="right top 104 104 18 18" rotation="-10"><Image/></node></node>)";

void UiAtRest(benchmark::State& state) {
    FrameLoop loop;
    AddUiTypes();
    Resources::Open("Resources");
    Template::Load("UI/Kit")->Instantiate();
    for (int i = 0; i < 3; ++i) Frame();
    const int64_t before = AllocationCount();
    for (auto _ : state) Frame();
    state.counters["allocations"] =
        static_cast<double>(AllocationCount() - before) / static_cast<double>(state.iterations());
}
BENCHMARK(UiAtRest);

void ScrolledList(benchmark::State& state) {
    const TemporaryFolder folder;
    Files::WriteAtomically(folder / "List.xml", kList, Survives::Kill);
    Files::WriteAtomically(folder / "Tile.xml", kTile, Survives::Kill);
    Resources::Open(folder);
    AddUiTypes();
    FrameLoop loop;
    Rectangle& content = *Template::Load("List")->Instantiate().GetBelow<ScrollView>()->Content();
    const TemplateRef tile = Template::Load("Tile");
    for (int i = 0; i < state.range(0); ++i) tile->Instantiate(&content.GetNode());
    float offset = 0;
    const auto scroll = [&] {
        offset = offset > 700 ? 0 : offset + 7;
        content.SetAnchoredPosition({0, offset});
        Frame();
    };
    for (int i = 0; i < 110; ++i) scroll();  // until all has been seen once
    for (auto _ : state) scroll();
}
BENCHMARK(ScrolledList)->Arg(20)->Arg(1000);

void NewText(benchmark::State& state) {
    for (auto _ : state) {
        const TextLayout layout(RichText::Parse("The sea has new drawings", true), {}, {600, 60});
        benchmark::DoNotOptimize(TextPicture::Draw(layout, {{0, 20}}, 1, 0));
    }
}
BENCHMARK(NewText);

const Figure kFigures[] = {
    Figure::Counter("ui-at-rest-allocations", "UiAtRest", "allocations", 0),
    Figure::Microseconds("ui-at-rest-time", "UiAtRest"),
    Figure::Ratio("scrolling-1000-tiles-vs-20", "ScrolledList/1000", "ScrolledList/20", 1.3),
    Figure::Microseconds("scrolling-1000-tiles-time", "ScrolledList/1000"),
    Figure::Microseconds("new-text-time", "NewText"),
};

}  // namespace
}  // namespace quenrel

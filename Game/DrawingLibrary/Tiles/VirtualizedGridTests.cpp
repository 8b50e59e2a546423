/*
 * Checks layout, pooling and the limit per frame through a grid that shows plain numbers.
 * NumberGrid records which tile stands for which item, the fixture puts it into a list loaded from
 * a temporary template, and Frame steps the loop, since tiles are laid out and filled in
 * OnLateUpdate. Places turns the bound tiles back into layout rectangles for comparison.
 */
#include "Game/DrawingLibrary/Tiles/VirtualizedGrid.h"

#include <gmock/gmock.h>

#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/ComponentTypes.h"
#include "Engine/UI/UiTypes.h"

namespace quenrel {
namespace {

using testing::ElementsAre;

// Shows numbers; a number's span is given.
class NumberGrid : public VirtualizedGrid {
public:
    // The old tiles go back before the spans change, as ShowItems works with the new ones.
    void Show(std::vector<int> spans) {
        ReturnAllTiles();
        _spans = std::move(spans);
        ShowItems();
    }
    using VirtualizedGrid::_tileSize;
    using VirtualizedGrid::Start;

    std::map<Node*, int> bound;
    int made = 0;
    int broken = -1;  // can't be made
    int bindsThisFrame = 0;

protected:
    int ItemCount() const override { return static_cast<int>(_spans.size()); }
    int ColumnSpan(int index) const override { return _spans[static_cast<size_t>(index)]; }
    Node* MakeTile(int index, Node& parent) override {
        if (index == broken) throw std::runtime_error("no such tile");
        ++made;
        return &MakeUiNode("Tile", parent);
    }
    void BindTile(Node& tile, int index, Vec2) override {
        bound[&tile] = index;
        ++bindsThisFrame;
    }
    void UnbindTile(Node& tile) override { bound.erase(&tile); }

private:
    std::vector<int> _spans;
};

class VirtualizedGridTest : public testing::Test {
protected:
    // A list 540 wide and 800 high: five columns of 100 with 10 between them.
    VirtualizedGridTest() {
        // The template names NumberGrid, so its type must be known before Load.
        AddUiTypes();
        ComponentTypes::Add<NumberGrid>("NumberGrid");
        Files::WriteAtomically(_folder / "List.xml", R"(<node rect="left bottom 540 800"><ScrollView/>
            <node name="Viewport"><node name="Content" rect="top wide 0 0"><NumberGrid/></node></node></node>)");
        Resources::Open(_folder);
        list = Template::Load("List")->Instantiate<ScrollView>();
        grid = list->Content()->GetNode().Get<NumberGrid>();
        grid->Start();
    }
    void Frame() {
        grid->bindsThisFrame = 0;
        loop.Step();
    }
    // Undoes PlaceTile and sorts by item, as bound is sorted by address: a middle of (50, -50)
    // with size 100 becomes {0, 0, 100, 100}.
    std::vector<Rect> Places() {
        std::map<int, Rect> places;
        for (const auto& [tile, index] : grid->bound) {
            const Rectangle& place = *Rectangle::Of(*tile);
            const Vec2 middle = place.AnchoredPosition(), size = place.Size();
            places[index] = {middle.x - size.x / 2, -middle.y - size.y / 2, size.x, size.y};
        }
        std::vector<Rect> inOrder;
        for (const auto& [index, place] : places) inOrder.push_back(place);
        return inOrder;
    }

    FrameLoop loop;
    Ref<ScrollView> list;
    Ref<NumberGrid> grid;

private:
    TemporaryFolder _folder;
};

TEST_F(VirtualizedGridTest, WideTilesBeginANewRowWhereTheyDoNotFit) {
    // The second 3 would need columns 3 to 5 where the last is 4, so it opens row 1. A span of 0
    // counts as 1 and one of 9 as 5; four rows of 110 less the last gap are 430 high.
    grid->Show({3, 3, 0, 9, 1});
    Frame();
    EXPECT_THAT(Places(), ElementsAre(Rect{0, 0, 320, 100}, Rect{0, 110, 320, 100}, Rect{330, 110, 100, 100},
                                      Rect{0, 220, 540, 100}, Rect{0, 330, 100, 100}));
    EXPECT_EQ(list->Content()->Size().y, 430);
    Rectangle::Of(list->GetNode())->SetSize({1040, 800});
    Frame();
    // Five columns of 210 with the gap: row 3 starts at 630.
    EXPECT_EQ(Places().back(), (Rect{0, 630, 200, 200}));
}

TEST_F(VirtualizedGridTest, TilesKeepToTheirSizeAndShrinkForAColumnMore) {
    grid->_tileSize = {150, 200};
    grid->Show(std::vector<int>(5, 1));
    // A third column needs 3 * 160 - 10 = 470: one less leaves two tiles at the largest size, 470
    // gives three at the smallest.
    const std::pair<float, Rect> lists[] = {
        // how wide it is, and where its first row ends
        {100, {0, 0, 100, 100}},
        {469, {239.5f, 0, 200, 200}},
        {470, {320, 0, 150, 150}},
        {2000, {1320, 0, 200, 200}},
    };
    for (const auto& [width, last] : lists) {
        Rectangle::Of(list->GetNode())->SetSize({width, 800});
        for (int i = 0; i < 2; ++i) Frame();
        EXPECT_EQ(Places()[static_cast<size_t>(grid->Columns() - 1)], last) << width;
    }
}

TEST_F(VirtualizedGridTest, HasTilesOnlyForWhatIsInView) {
    grid->Show(std::vector<int>(5000, 1));
    Frame();
    EXPECT_EQ(grid->bindsThisFrame, 8) << "a few at a time";
    for (int i = 0; i < 20; ++i) Frame();
    EXPECT_EQ(grid->bound.size(), 50u) << "8 rows in view and 2 below";

    // Both jumps leave the old tiles far behind, so the full allowance of 8 is used again.
    for (const float position : {0.8f, 0.1f}) {
        list->SetVerticalPosition(position);
        Frame();  // the list tells of it at its end
        Frame();
        EXPECT_EQ(grid->bindsThisFrame, 8);
    }
    for (int i = 0; i < 20; ++i) Frame();
    for (const auto& [tile, index] : grid->bound) EXPECT_NEAR(index / 5, 900, 15);
    // At 0.1 two rows above the view are kept as well, which makes 12 rows of 5.
    EXPECT_LE(grid->made, 60) << "tiles are used again";
}

TEST_F(VirtualizedGridTest, GoesOnBesideATileThatCannotBeMade) {
    const LogCapture log;
    grid->broken = 1;
    grid->Show({1, 1, 1});
    // The first frame stops at the broken tile, the second adds the third item, and the last shows
    // that the broken one isn't tried again.
    for (int i = 0; i < 3; ++i) Frame();
    EXPECT_EQ(grid->bound.size(), 2u);
    EXPECT_EQ(log.Count("no such tile"), 1);
}

}  // namespace
}  // namespace quenrel

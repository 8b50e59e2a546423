/*
 * Builds small trees of rows, lists and grids, lets a frame pass, and compares where the children
 * ended up with sums that can be done by hand. A change to a layout counts after `loop.Step`, or
 * at once after `RebuildLayout`, so a test measures after one of the two. The numbers come from
 * Across and Down as flat lists, two for a child in the order of the children. Several tests go on
 * with the tree they have just measured, so the order of their steps matters.
 */
#include "Engine/UI/Layout.h"

#include "Engine/Testing/UiTests.h"

namespace quenrel {
namespace {

class LayoutTest : public UiTest {
protected:
    // Left edges and widths, or upper edges and heights, within the parent.
    static std::vector<float> Across(const Node& parent) {
        std::vector<float> all;
        for (const Node* child : parent.Children()) {
            const Rect r = Rectangle::Of(*child)->WorldRect(), outer = Rectangle::Of(parent)->WorldRect();
            all.insert(all.end(), {r.x - outer.x, r.width});
        }
        return all;
    }
    static std::vector<float> Down(const Node& parent) {
        std::vector<float> all;
        for (const Node* child : parent.Children()) {
            const Rect r = Rectangle::Of(*child)->WorldRect(), outer = Rectangle::Of(parent)->WorldRect();
            // World y grows upwards but the layouts count from the top, so this is the gap between
            // the two upper edges. A child 40 high at the top of a row 100 high gives 100 - 60 -
            // 40 = 0.
            all.insert(all.end(), {outer.y + outer.height - r.y - r.height, r.height});
        }
        return all;
    }
};

using testing::ElementsAre;

TEST_F(LayoutTest, RowsShareTheRoom) {
    Node& row = Make("Row", "1000 100");
    RowLayout& layout = row.Add<RowLayout>();
    layout.spacing = 20;
    layout.padding = {10, 10, 0, 0};
    layout.align = {0, 1};
    Make("A", "100 40", &row);
    Node& b = Make("B", "200 60", &row);
    Make("C", "300 80", &row);
    loop.Step();
    // The left padding gives 10, then 10 + 100 + 20 = 130 and 130 + 200 + 20 = 350. The room that
    // is left stays on the right because `align.x` is 0, and the upper edges are 0 because
    // `align.y` is 1.
    EXPECT_THAT(Across(row), ElementsAre(10, 100, 130, 200, 350, 300));
    EXPECT_THAT(Down(row), ElementsAre(0, 40, 0, 60, 0, 80));

    b.Add<LayoutElement>().flexibleWidth = 1;
    loop.Step();
    // Of 1000, padding takes 20 and two gaps take 40. A and C keep their 400, so B gets the
    // remaining 540, and C starts at 130 + 540 + 20 = 690.
    EXPECT_THAT(Across(row), ElementsAre(10, 100, 130, 540, 690, 300));

    // The hidden child must give up its room and its gap as well, and destroying it afterwards
    // must not bring either back.
    b.SetActive(false);
    layout.stretchWidth = layout.stretchHeight = true;
    loop.Step();
    b.Destroy();
    row.FindChild("A")->SetSiblingIndex(1);
    loop.Step();
    // C now stands before A. With one gap there is 960 for both, 560 more than their 300 and 100,
    // and each gets half of that: 580 and 380. A starts at 10 + 580 + 20 = 610.
    EXPECT_THAT(Across(row), ElementsAre(10, 580, 610, 380));
    EXPECT_THAT(Down(row), ElementsAre(0, 100, 0, 100));
}

TEST_F(LayoutTest, AListGrowsWithItsTexts) {
    Node& list = Make("List", "top 400 0");
    // With the pivot on its upper edge the list grows downwards, which is what the check against
    // 1080 further down relies on.
    Rectangle::Of(list)->MovePivot({0.5f, 1});
    RowLayout& layout = list.Add<RowLayout>();
    layout.vertical = true;
    layout.stretchWidth = true;
    list.Add<FitContent>();
    Node& text = Make("Text", "100 100", &list);
    text.Add<FitContent>();
    text.Add<Card>();
    Label& label = text.Add<Label>();
    label.SetText("One line");
    Make("Row", "100 50", &list);
    loop.Step();
    // One line is 54 high, so the list is first 54 + 50 = 104 high, and 4 * 54 + 50 = 266 once the
    // text wraps into four lines.
    const float line = 40 * 1.35f;
    EXPECT_THAT(Down(list), ElementsAre(0, line, line, 50));
    EXPECT_EQ(Rectangle::Of(list)->WorldRect().height, line + 50);
    label.SetText("So many words that they need more than the one line they had before");
    loop.Step();
    EXPECT_NEAR(Rectangle::Of(list)->WorldRect().height, 4 * line + 50, 0.01);
    EXPECT_EQ(Rectangle::Of(list)->WorldRect().y + Rectangle::Of(list)->WorldRect().height, 1080);
    // Shrinking is a case of its own: a height given earlier must not be taken for the least the
    // text needs.
    label.SetText("Less");
    loop.Step();
    EXPECT_EQ(Rectangle::Of(list)->WorldRect().height, line + 50);
}

TEST_F(LayoutTest, AWidthGrowsWithItsTextUpToALimit) {
    Node& banner = Make("Banner", "100 100");
    banner.Add<FitContent>().width = true;
    banner.Get<FitContent>()->widest = 300;
    Label& label = banner.Add<Label>();
    label.wraps = false;
    label.SetText("So many words that there is no room for them");
    loop.Step();
    EXPECT_EQ(Rectangle::Of(banner)->WorldRect().width, 300);
    label.SetText("Few");
    loop.Step();
    // Neither the limit nor the 100 it was made with is a lower bound.
    EXPECT_LT(Rectangle::Of(banner)->WorldRect().width, 100);
}

TEST_F(LayoutTest, ATextGrowsNoWiderThanItsRowLetsIt) {
    Node& row = Make("Row", "300 100");
    row.Add<RowLayout>();
    Make("Icon", "50 50", &row);
    Node& text = Make("Text", "10 50", &row);
    text.Add<FitContent>().width = true;
    text.Add<Label>().SetText("So many words that there is no room for them");
    loop.Step();
    // The text would like more, but the icon leaves 300 - 50 = 250, and a fitting child stays
    // within the width its row gave it. Its own 10 doesn't hold it back either.
    EXPECT_THAT(Across(row), ElementsAre(0, 50, 50, testing::FloatNear(250, 0.01f)));
}

TEST_F(LayoutTest, AGridIsLaidOutAtOnceWhenAskedTo) {
    Node& grid = Make("Grid", "top 1000 600");
    GridLayout& layout = grid.Add<GridLayout>();
    layout.cellSize = {300, 200};
    layout.spacing = {20, 10};
    for (int i = 0; i < 4; ++i) Make("Cell", "10 10", &grid);
    // No frame passes in this test, so the places can come from nowhere but this call.
    Rectangle::Of(grid)->RebuildLayout();
    // Three cells and two gaps take 940 of 1000 and a fourth would not fit. The 60 left over are
    // halved by `align.x`, hence 30, then 30 + 320 and so on. The fourth cell is one row down, at
    // 200 + 10.
    EXPECT_THAT(Across(grid), ElementsAre(30, 300, 350, 300, 670, 300, 30, 300));
    EXPECT_THAT(Down(grid), ElementsAre(0, 200, 0, 200, 0, 200, 210, 200));

    // Emptied, filled and laid out again in one call, hidden ones left out.
    for (int i = 0; i < 3; ++i) grid.Children().front()->Destroy();
    Make("New", "10 10", &grid).SetActive(false);
    Make("New", "10 10", &grid);
    Rectangle::Of(grid)->RebuildLayout();
    // This is the hidden one, the first of that name. It goes before measuring because Across
    // would list it.
    grid.FindChild("New")->Destroy();
    // Two cells still start at 30, as a full row of three would, and are not centred by
    // themselves.
    EXPECT_THAT(Across(grid), ElementsAre(30, 300, 350, 300));
}

TEST_F(LayoutTest, WhatWasFilledWhileHiddenIsLaidOutWhenItIsShown) {
    Node& tab = Make("Tab", "fill");
    tab.SetActive(false);
    Node& row = Make("Row", "1000 100", &tab);
    row.Add<RowLayout>().align = {0, 0};
    Make("A", "100 40", &row);
    Make("B", "100 40", &row);
    // Nothing may be laid out in this frame, yet the row must not be forgotten: showing the tab
    // has to ask for its layout again.
    loop.Step();
    tab.SetActive(true);
    loop.Step();
    EXPECT_THAT(Across(row), ElementsAre(0, 100, 100, 100));
}

struct Listener : Component, IRectListener {
    int calls = 0;
    void OnRectChanged() override { ++calls; }
};

TEST_F(LayoutTest, NewSizesAreToldOnce) {
    Node& node = Make("Node", "fill 10");
    Listener& listener = node.Add<Listener>();
    loop.Step();
    // The first frame may already have told of the initial size, which doesn't count here.
    listener.calls = 0;
    Rectangle::Of(node)->SetOffsets({5, 5}, {0, 0});
    // Both calls change the size before a frame has passed, and the listener hears of the final
    // one alone.
    Rectangle::Of(node)->SetOffsets({5, 5}, {-5, 0});
    loop.StepFor(0.1);
    EXPECT_EQ(std::exchange(listener.calls, 0), 1);
    // Moving without a new size is no news.
    Rectangle::Of(node)->SetAnchoredPosition({3, 3});
    loop.StepFor(0.1);
    EXPECT_EQ(listener.calls, 0);
}

}  // namespace
}  // namespace quenrel

/*
 * Builds small trees of nodes on a canvas, lets the frame loop run, and measures the rectangles
 * that come out. References that the scene would fill in are private, so the tests reach them
 * through ForEachField and pick each member by its type, or by its name where two share a type.
 * Header and switch stay inactive until those references are set, because their components need
 * them from the start.
 */
#include <gtest/gtest.h>

#include "Engine/Graphics/Camera.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/UI/Widgets.h"
#include "Game/Infrastructure/Widgets/CustomGridLayout.h"
#include "Game/Infrastructure/Widgets/DynamicGrid.h"
#include "Game/Infrastructure/Widgets/HeaderWithFiltersAnimator.h"
#include "Game/Infrastructure/Widgets/SafeAreaFilter.h"
#include "Game/Infrastructure/Widgets/ToggleSwitch.h"

namespace quenrel {
namespace {

class LayoutWidgetsTests : public testing::Test {
protected:
    LayoutWidgetsTests() {
        canvas = &Node::Create("Canvas");
        canvas->Add<Canvas>();
    }
    // Without a parent the node goes right onto the canvas. The place is given as text, in the
    // form the rectangle reads.
    Node& Widget(const std::string& name, const std::string& rect, Node* parent = nullptr) {
        Node& node = MakeUiNode(name, parent ? *parent : *canvas);
        Rectangle::Of(node)->SetPlace(rect);
        return node;
    }

    FrameLoop loop;
    Node* canvas;
};

// Four columns of 100 with 10 between them and 5 around.
TEST_F(LayoutWidgetsTests, GridChildrenTakeSeveralColumns) {
    struct Case {
        std::vector<int> spans;
        std::vector<Rect> places;  // from the upper left corner, y down
        float height;
    };
    // In the first case 1 and 3 fill a row, 2 and 2 the next, and 4 the last. The second cell
    // starts at 5 + 100 + 10 = 115 and is 3 * 100 + 2 * 10 = 320 wide. The second case has spans
    // out of range, and the third no children, which still gives one row: 110.
    const Case cases[] = {
        {{1, 3, 2, 2, 4},
         {{5, 5, 100, 100}, {115, 5, 320, 100}, {5, 115, 210, 100}, {225, 115, 210, 100}, {5, 225, 430, 100}},
         330},
        {{0, -2, 9}, {{5, 5, 100, 100}, {115, 5, 100, 100}, {5, 115, 430, 100}}, 220},
        {{}, {}, 110},
    };
    for (const Case& expected : cases) {
        // The height of 10 fits none of the cases, so a right result must come from the layout.
        Node& grid = Widget("Grid", "left top 440 10 0 0");
        auto& layout = grid.Add<CustomGridLayout>();
        layout.padding = {5, 5, 5, 5};
        grid.Add<FitContent>();
        std::vector<Node*> children;
        for (const int span : expected.spans) {
            children.push_back(&Widget("Cell", "10 10", &grid));
            children.back()->Add<GridLayoutElement>().columnSpan = span;
        }
        loop.Step();
        const Rect whole = Rectangle::Of(grid)->WorldRect();
        EXPECT_FLOAT_EQ(whole.height, expected.height);
        for (size_t i = 0; i < children.size(); ++i) {
            const Rect cell = Rectangle::Of(*children[i])->WorldRect();
            const Rect place = expected.places[i];
            EXPECT_NEAR(cell.x - whole.x, place.x, 0.01) << i;
            // World y grows upwards while the places count down from the top, so the upper edges
            // are compared.
            EXPECT_NEAR(whole.Max().y - cell.Max().y, place.y, 0.01) << i;
            EXPECT_NEAR(cell.width, place.width, 0.01) << i;
            EXPECT_NEAR(cell.height, place.height, 0.01) << i;
        }
        grid.Destroy();
    }
}

TEST_F(LayoutWidgetsTests, SquareCellsFollowTheWidthOfTheirContainer) {
    Node& container = Widget("Container", "440 400");
    Node& grid = Widget("Grid", "fill", &container);
    const Node& cell = Widget("Cell", "10 10", &grid);
    auto& layout = grid.Add<GridLayout>();
    layout.padding = {5, 5, 5, 5};
    ForEachField(grid.Add<DynamicGrid>(), [&]<class Member>(const char*, Member& member) {
        // The grid and its container differ in type, so the names aren't needed here.
        if constexpr (std::is_same_v<Member, Ref<GridLayout>>) member = &layout;
        if constexpr (std::is_same_v<Member, Ref<Rectangle>>) member = Rectangle::Of(container);
    });
    loop.Step();
    EXPECT_EQ(Rectangle::Of(cell)->Size(), (Vec2{100, 100}));
    // Only the container is resized. The grid fills it and changes too, which sets the cells anew:
    // (840 - 10 - 30) / 4 = 200.
    Rectangle::Of(container)->SetSize({840, 400});
    loop.Step();
    EXPECT_EQ(Rectangle::Of(cell)->Size(), (Vec2{200, 200}));
}

TEST_F(LayoutWidgetsTests, LandscapeScreensKeepClearOfNotchesAtTheSides) {
    Screen::Set(1920, 1080, {96, 30, 1728, 1000});
    Node& screen = Widget("Screen", "fill");
    auto& filter = screen.Add<SafeAreaFilter>();
    // Only the left and right edges follow the safe area; top and bottom keep the full 1080
    // although it is just 1000 high.
    EXPECT_EQ(Rectangle::Of(screen)->WorldRect(), (Rect{96, 0, 1728, 1080}));

    filter.landscapeOnlyLeftRight = false;
    Screen::Set(1920, 1080, {0, 30, 1920, 1000});
    filter.ForceRefresh();
    loop.Step();
    // One frame after the refresh the old edge of 96 still holds; the new area is expected after
    // two more.
    EXPECT_EQ(Rectangle::Of(screen)->WorldRect().x, 96) << "the screen may still be turning";
    loop.Step();
    loop.Step();
    EXPECT_EQ(Rectangle::Of(screen)->WorldRect(), (Rect{0, 30, 1920, 1000}));
}

TEST_F(LayoutWidgetsTests, TheHeaderMakesRoomForOneRowAtATime) {
    Node& header = Widget("Header", "top 800 120 0 0");
    // OnCreated would otherwise take its fallbacks and find no rows to hide.
    header.SetActive(false);
    Node& title = Widget("Title", "400 80", &header);
    Node& players = Widget("PlayersRow", "400 60", &header);
    Node& regions = Widget("RegionsRow", "400 60", &header);
    Node& button = Widget("Button", "60 60", &players);
    button.Add<Button>();
    auto& animator = header.Add<HeaderWithFiltersAnimator>();
    ForEachField(animator, [&]<class Member>(const std::string& name, Member& member) {
        // Both rows have the same type, so the name decides. The layout element stays unset, which
        // sends the height to the rectangle, where the test can read it.
        if constexpr (std::is_same_v<Member, Ref<Node>>) member = name == "_playersRow" ? &players : &regions;
        if constexpr (std::is_same_v<Member, Ref<Rectangle>>)
            member = Rectangle::Of(name == "_header" ? header : title);
    });
    players.SetActive(false);
    regions.SetActive(false);
    header.SetActive(true);

    using enum HeaderWithFiltersAnimator::FiltersMode;
    animator.SetMode(Players, false);
    // 0.1 of the 0.35 that the move takes, so the height must lie between its two ends.
    loop.StepFor(0.1);
    EXPECT_TRUE(players.IsActive());
    EXPECT_GT(Rectangle::Of(header)->Size().y, 120);
    EXPECT_LT(Rectangle::Of(header)->Size().y, 190);

    animator.SetMode(Regions, false);  // before the first is through
    // No frame has passed since the call: the first move was completed inside SetMode, and both
    // modes with filters are 190 high.
    EXPECT_FLOAT_EQ(Rectangle::Of(header)->Size().y, 190);
    loop.StepFor(0.5);
    EXPECT_FALSE(players.IsActive());
    EXPECT_TRUE(regions.IsActive());
    // The set position of 25 and the extra lift of 6.
    EXPECT_FLOAT_EQ(Rectangle::Of(title)->AnchoredPosition().y, 31);

    animator.SetMode(None, true);
    EXPECT_FALSE(regions.IsActive());
    // An instant change needs no frame either, so everything is read right after the call.
    EXPECT_FLOAT_EQ(Rectangle::Of(header)->Size().y, 120);
    EXPECT_FLOAT_EQ(title.LocalScale().x, 1);
}

TEST_F(LayoutWidgetsTests, TheSwitchFollowsItsToggleWhoeverSetsIt) {
    Node& node = Widget("Switch", "160 80");
    node.SetActive(false);
    auto& toggle = node.Add<Toggle>();
    Node& handle = Widget("Handle", "60 60", &node);
    auto& look = node.Add<ToggleSwitch>();
    ForEachField(look, [&]<class Member>(const char*, Member& member) {
        if constexpr (std::is_same_v<Member, Ref<Rectangle>>) member = Rectangle::Of(handle);
    });
    node.SetActive(true);
    EXPECT_EQ(Rectangle::Of(handle)->AnchoredPosition().x, -40);
    // Set without telling listeners, so the handle can only move if the switch looks at the
    // toggle's value itself.
    toggle.SetSilently(true);
    loop.StepFor(0.08);
    // Part way from -40 to 40; the wide tolerance leaves room for the easing and the length of a
    // frame.
    EXPECT_NEAR(Rectangle::Of(handle)->AnchoredPosition().x, 0, 15);
    loop.StepFor(0.15);
    EXPECT_EQ(Rectangle::Of(handle)->AnchoredPosition().x, 40);
}

}  // namespace
}  // namespace quenrel

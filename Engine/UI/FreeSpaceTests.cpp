/*
 * Tests the search for free room in one scene that grows step by step, so each expectation builds
 * on the nodes made before it.
 */
#include "Engine/UI/FreeSpace.h"

#include "Engine/Testing/UiTests.h"

namespace quenrel {
namespace {

class FreeSpaceTest : public UiTest {
protected:
    // Where something of this size would lie that wants to the middle of the lower edge.
    Rect Place(Vec2 size) {
        // New nodes and changed texts need a frame to get their places before Taken is asked.
        loop.Step();
        const Rect wished{960 - size.x / 2, 0, size.x, size.y};
        return FreeSpace::Nearest(wished, {0, 0, 1920, 1080}, FreeSpace::Taken()).value_or(Rect{});
    }
};

TEST_F(FreeSpaceTest, LiesBesideWhatIsReadOrTouchedButOverLists) {
    constexpr Vec2 kSize{400, 100};
    const Rect home{760, 0, 400, 100};
    Node& list = Make("List", "fill");
    MakeButton("Tile", "bottom 300 200", &Make("Content", "fill", &list));
    list.Add<ScrollView>();
    Make("Picture", "bottom 300 400").Add<Image>();
    EXPECT_EQ(Place(kSize), home);

    MakeButton("Button", "bottom 300 90");
    // The button is 90 high at the lower edge, so the nearest free place begins right above it.
    EXPECT_EQ(Place(kSize), (Rect{760, 90, 400, 100}));
    Label& text = Make("Text", "bottom wide 0 60 0 100").Add<Label>();
    EXPECT_EQ(Place(kSize), (Rect{760, 90, 400, 100})) << "without letters it is nothing to read";
    text.SetText("What to do now");
    EXPECT_NEAR(Place(kSize).y, 157, 5) << "above the letters";

    Node& veil = Make("Veil", "fill");
    veil.Add<Image>().catchesPointer = true;
    EXPECT_EQ(Place(kSize), home) << "all that is under a veil has to wait";
    // A faded veil hides nothing, so the button and the text count again.
    veil.Add<Group>().alpha = 0;
    EXPECT_NE(Place(kSize), home);
    // Only 10 pixels stay free at each edge, too few for a height of 100: no place is found.
    MakeButton("Everywhere", "inset 10 10 10 10");
    EXPECT_EQ(Place(kSize), Rect{});
}

}  // namespace
}  // namespace quenrel

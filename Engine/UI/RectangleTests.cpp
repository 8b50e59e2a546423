/*
 * Checks placement by world rectangles, in pixels from the lower left corner of the screen. On the
 * 1920 x 1080 screen of the first test a canvas unit is a pixel, so the numbers of a template can
 * be compared directly. The later tests change the screen, the parent, the node's position or the
 * reading direction and look at what must stay and what must follow.
 */
#include "Engine/Testing/UiTests.h"
#include "Engine/Tween/Tween.h"

namespace quenrel {
namespace {

using RectangleTest = UiTest;

TEST_F(RectangleTest, StandsWhereTheTemplateSays) {
    // "inset" shows the order of the margins: left 10 and right 20 leave a width of 1890, top 30
    // and bottom 40 leave a height of 1010, and y starts at 40.
    const struct {
        std::string rect;
        Rect pixels;
    } cases[] = {
        {"right bottom 152 152 -32 32", {1920 - 32 - 152, 32, 152, 152}},
        {"top 560 36 0 -40", {680, 1080 - 40 - 36, 560, 36}},
        {"388 124", {766, 478, 388, 124}},
        {"fill", {0, 0, 1920, 1080}},
        {"fill 40", {40, 40, 1840, 1000}},
        {"fill 40 20", {40, 20, 1840, 1040}},
        {"left tall 480 40", {0, 40, 480, 1000}},
        {"top wide 40 120", {40, 960, 1840, 120}},
        {"inset 10 20 30 40", {10, 40, 1890, 1010}},
        {"half", {480, 270, 960, 540}},
    };
    for (const auto& [rect, pixels] : cases) {
        EXPECT_EQ(Rectangle::Of(Make("Node", rect))->WorldRect(), pixels) << rect;
    }
    const LogCapture log;
    Rectangle& node = *Rectangle::Of(Make("Node", "388 124"));
    // Unknown words, too few or too many numbers, and letters for numbers. Each must warn once and
    // leave the node in the middle, at (1920 - 388) / 2 = 766.
    for (const char* wrong : {"middel 10 10", "10", "1 2 3", "fill a", "inset 1 2 3", "half 3"}) node.SetPlace(wrong);
    EXPECT_EQ(log.Count("can't be placed at"), 6);
    EXPECT_EQ(node.WorldRect(), (Rect{766, 478, 388, 124}));
}

TEST_F(RectangleTest, CanvasUnitsFollowTheScreen) {
    Rectangle& next = *Rectangle::Of(Make("Next", "right bottom 152 152 -32 32"));
    Screen::Set(1280, 720, {0, 0, 1280, 720});
    loop.Step();
    // The right edge is 152 + 32 = 184 units from the widget's left one, and a unit is now two
    // thirds of a pixel.
    EXPECT_NEAR(next.WorldRect().x, 1280 - 184 * 2 / 3.0, 0.01);
    EXPECT_EQ(Rectangle::Of(screen)->Size(), (Vec2{1920, 1080}));
    Screen::Set(2400, 1080, {0, 0, 2400, 1080});
    loop.Step();
    // A wider screen keeps the height of 1080 units and gains width.
    EXPECT_EQ(Rectangle::Of(screen)->Size(), (Vec2{2400, 1080}));
    Screen::Set(600, 800, {0, 0, 600, 800});  // narrower than any design: nothing is cut off
    loop.Step();
    // At a height of 1080 units this screen would be only 810 wide. The canvas grows to 1440 in
    // width instead, and its height grows along to 1920.
    EXPECT_EQ(Rectangle::Of(screen)->Size(), (Vec2{1440, 1920}));
}

TEST_F(RectangleTest, KeepsItsPlaceWhereverItIsHung) {
    Node& panel = Make("Panel", "left bottom 600 400 100 100");
    Node& node = Make("Node", "right top 100 50 -10 -10", &panel);
    const Rectangle& rectangle = *Rectangle::Of(node);
    const Rect before = rectangle.WorldRect();
    node.SetParent(&screen, KeepPose::World);
    EXPECT_EQ(rectangle.WorldRect(), before);
    // The screen shrinks by 920 about its middle, so its right edge comes in by 460 and the node
    // with it.
    Rectangle::Of(screen)->SetSizeDelta({1000, 1080});  // it still hangs on the right edge
    EXPECT_EQ(rectangle.WorldRect().x, before.x - 460);
    node.SetParent(&panel, KeepPose::Local);
    EXPECT_EQ(node.Parent(), &panel);
    EXPECT_EQ(rectangle.AnchorMax(), (Vec2{1, 1}));
}

TEST_F(RectangleTest, AMovedNodeTakesItsAnchoredPositionAlong) {
    Node& node = Make("Node", "right 100 50 -10 0");
    Rectangle& rectangle = *Rectangle::Of(node);
    const Vec2 before = rectangle.AnchoredPosition();
    // The tween moves the node and tells the rectangle nothing.
    MoveTo(node, node.LocalPosition() + Vec3(0, 220), 0.5f);
    loop.StepFor(1);
    EXPECT_EQ(rectangle.AnchoredPosition(), before + Vec2(0, 220));
    // This places the node anew, which would throw it back by 220 if the movement weren't taken in
    // first.
    rectangle.SetSizeDelta({200, 50});
    EXPECT_EQ(rectangle.AnchoredPosition(), before + Vec2(0, 220));
}

TEST_F(RectangleTest, RightToLeftLanguagesSeeTheMirrorImage) {
    Rectangle::SetMirrored(true);
    Node& panel = Make("Panel", "left 600 400 100 0");
    // Unmirrored, the panel spans 100 to 700, so its mirror image starts at 1220.
    EXPECT_EQ(Rectangle::Of(panel)->WorldRect().x, 1920 - 700);
    Rectangle& child = *Rectangle::Of(Make("Child", "right 50 50 -10 0", &panel));
    // It hung 10 from the panel's right edge and now stands 10 from the left one.
    EXPECT_EQ(child.WorldRect().x, 1920 - 700 + 10);
    // With a pivot off the middle, mirroring has to allow for the widget's width as well.
    child.MovePivot({0, 0.5f});
    EXPECT_EQ(child.WorldRect().x, 1920 - 700 + 10);
}

}  // namespace
}  // namespace quenrel

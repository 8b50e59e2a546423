/*
 * Checks what reaches the screen by drawing real frames and reading single pixels back, and that a
 * screen at rest costs no memory allocations. The painter tests change the tree in small steps on
 * one offscreen window, so what a pixel shows depends on the steps before it. Coordinates are
 * pixels from the lower left corner, the same for placing and for reading. The allocation test
 * relies on the replaced global `new` below, which counts for the whole program.
 */
#include <cstdlib>

#include "Engine/Data/Resources.h"
#include "Engine/Testing/UiTests.h"
#include "Engine/UI/Passes/UiPainter.h"
#include "Engine/UI/UiTypes.h"

namespace {
int gAllocations = 0;
}
#if !__has_feature(address_sanitizer)  // it has its own
// The array form ends up here too. As the memory comes from `malloc`, both forms of `delete` have
// to be replaced along with it.
void* operator new(size_t size) {
    ++gAllocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }
#endif

namespace quenrel {
namespace {

TEST_F(UiTest, AScreenAtRestAllocatesNothing) {
    AddUiTypes();
    Resources::Open("Resources");
    Template::Load("UI/Kit")->Instantiate();
    const auto frame = [] {
        Pointer::Update();
        Canvas::UpdateAll();
        UiPainter::Paint();
    };
    // The first frames may allocate while buffers and caches grow to their size; the count starts
    // after them.
    for (int i = 0; i < 3; ++i) frame();
    const int before = gAllocations;
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(gAllocations, before);
}

constexpr Color kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1};

// A small window, in pixels a unit each.
class PainterTest : public testing::Test {
protected:
    // The window is opened before the screen is made, because members are initialised in the order
    // of their declaration. Keep `loop` above `screen`.
    PainterTest() : loop(OpenOffscreen(1440, 1080)), screen(Node::Create("Screen")) { screen.Add<Canvas>(); }

    Image& MakeImage(const std::string& rect, Color color, Node* parent = nullptr) {
        Node& node = MakeUiNode("Image", parent ? *parent : screen);
        // The text gives width and height, then the offset of the lower left corner: "100 100 50
        // 0" covers 50 to 150 across.
        Rectangle::Of(node)->SetPlace("left bottom " + rect);
        Image& image = node.Add<Image>();
        image.SetColor(color);
        return image;
    }
    // Draws a frame before reading, so each check sees the changes made just before it.
    Rgba8 At(int x, int y) {
        loop.Step();
        return FrameLoop::ReadPixel(x, y);
    }

    static constexpr Rgba8 kRedPixel{255, 0, 0, 255}, kBluePixel{0, 0, 255, 255}, kWhitePixel{255, 255, 255, 255};
    FrameLoop loop;
    Node& screen;
};

TEST_F(PainterTest, ShowsEveryChangeOfTheTree) {
    Image& red = MakeImage("100 100", kRed);
    Image& blue = MakeImage("100 100 50 0", kBlue);
    // x = 75 lies in both images, so the colour there tells which one is on top.
    EXPECT_EQ(At(75, 50), kBluePixel);
    blue.GetNode().SetSiblingIndex(0);
    EXPECT_EQ(At(75, 50), kRedPixel);
    red.GetNode().SetActive(false);
    EXPECT_EQ(At(75, 50), kBluePixel);
    red.GetNode().SetActive(true);
    EXPECT_EQ(At(75, 50), kRedPixel);
    red.SetEnabled(false);
    EXPECT_EQ(At(75, 50), kBluePixel);
    red.SetEnabled(true);
    red.SetColor(kBlue);
    EXPECT_EQ(At(10, 50), kBluePixel);
    red.SetColor(kRed);
    // The local pose is kept, so red moves along by blue's 50 and now reaches 125. As a child it
    // is drawn over blue.
    red.GetNode().SetParent(&blue.GetNode(), KeepPose::Local);
    EXPECT_EQ(At(125, 50), kRedPixel);
    blue.GetNode().SetLocalScale({0, 0, 1});
    // Scaling blue to nothing takes the red child with it, and so does destroying it below.
    EXPECT_EQ(At(125, 50), kWhitePixel);
    blue.GetNode().SetLocalScale({1, 1, 1});
    blue.GetNode().Destroy();
    EXPECT_EQ(At(125, 50), kWhitePixel);

    Canvas& dialogs = Node::Create("Dialogs").Add<Canvas>();
    MakeImage("100 100", kBlue, &dialogs.GetNode());
    MakeImage("100 100", kRed);
    // Red was added last but belongs to the other canvas: canvases are stacked first, images
    // within them after.
    EXPECT_EQ(At(50, 50), kBluePixel);
    dialogs.order = -1;
    EXPECT_EQ(At(50, 50), kRedPixel);
    dialogs.order = 1;
    // Reordered and destroyed within one frame, so the new order must not leave anything behind.
    dialogs.GetNode().Destroy();
    EXPECT_EQ(At(50, 50), kRedPixel);
}

TEST_F(PainterTest, GroupsFadeAndWindowsClipWhatIsBelowThem) {
    Image& window = MakeImage("100 100 100 100", kClear);
    window.GetNode().Add<Clip>();
    // Red reaches from 50 to 450, but the window lets 100 to 200 through.
    Image& red = MakeImage("400 400 -50 -50", kRed, &window.GetNode());
    Group& group = window.GetNode().Add<Group>();
    EXPECT_EQ(At(150, 150), kRedPixel);
    EXPECT_EQ(At(250, 150), kWhitePixel);
    group.alpha = 0.5f;
    // Half red over white leaves 255 / 2 of green, about 128.
    EXPECT_NEAR(At(150, 150).g, 128, 1);
    red.GetNode().Add<Group>().ignoresParents = true;
    // The group on red itself shuts out the fading from above, so it is opaque again.
    EXPECT_EQ(At(150, 150), kRedPixel);
}

// A bar as high as a number says, such as a chart would have.
struct Bar : Graphic {
    float height = 10;
    int filled = 0;
    void Fill(UiMesh& mesh, float) override {
        ++filled;
        mesh.AddQuad({Area().x, Area().y, Area().width, height}, {}, kRed);
    }
};

TEST_F(PainterTest, AGraphicOfOnesOwnIsFilledOnceForEachChange) {
    Node& node = MakeUiNode("Bar", screen);
    Rectangle::Of(node)->SetPlace("left bottom 100 100");
    Bar& bar = node.Add<Bar>();
    EXPECT_EQ(At(50, 50), kWhitePixel);
    bar.height = 80;
    // `height` is a plain field, so the graphic has to be told. At 10 high the bar didn't reach y
    // = 50, at 80 it does.
    bar.Changed();
    EXPECT_EQ(At(50, 50), kRedPixel);
    loop.StepFor(0.2);
    // One filling at first and one for the change; the frames at rest add none.
    EXPECT_EQ(bar.filled, 2);
    Rectangle::Of(node)->SetSize({200, 100});
    bar.SetColor({1, 1, 1, 0.5f});
    EXPECT_NEAR(At(50, 50).g, 128, 1);
    // A new size and a new colour before the same frame cost one filling together.
    EXPECT_EQ(bar.filled, 3);
}

TEST_F(PainterTest, ACardTakesWhatLiesOnItAlongWhenItIsPressed) {
    Node& button = MakeUiNode("Button", screen);
    Rectangle::Of(button)->SetPlace("left bottom 200 100 100 100");
    Card& card = button.Add<Card>();
    card.pool = 20;
    MakeImage("40 40 80 30", kRed, &button);
    const Rgba8 ink = Rgba8::From(kInk);
    // The button spans 100 to 200 upwards, and its pool shows in the 20 pixels below that.
    EXPECT_EQ(At(200, 85), ink) << "the pool";
    EXPECT_EQ(At(200, 165), kRedPixel);
    card.pressed = 1;
    // Pressed, the card sinks by its pool of 20. The image goes from 130 to 170 down to 110 to
    // 150, so it leaves 165 and reaches 115.
    EXPECT_EQ(At(200, 165), kWhitePixel);
    EXPECT_EQ(At(200, 115), kRedPixel);
    // The card's upper edge is now at 180, so the background shows here.
    EXPECT_EQ(At(200, 190), kWhitePixel) << "nothing is left where it was";
    card.pressed = 0;
    card.paint = kRed;
    EXPECT_EQ(At(120, 150), kRedPixel);
}

}  // namespace
}  // namespace quenrel

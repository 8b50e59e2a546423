/*
 * Renders avatars offscreen and reads single pixels back, to check tinting, the moment at which
 * parts appear, and the round cut of a portrait. Make builds a screen above the menu, Wear dresses
 * the avatar, and At reads a point given in units of the avatar's box.
 */
#include "Game/Avatar/Layers/AvatarLayerImage.h"

#include <gtest/gtest.h>

#include "Engine/Scene/Template.h"
#include "Engine/UI/Canvas.h"
#include "Game/App/GameApp.h"
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

namespace quenrel {
namespace {

constexpr Rgba8 kGround{0, 0, 0}, kLine{0x23, 0x2B, 0x7A}, kSkin{0xED, 0xB5, 0x83}, kGreen{0, 255, 0};

// Half a pixel for each unit of the avatar's box.
class AvatarLayerImageTests : public testing::Test {
protected:
    void Make(const char* key, const char* place) {
        loop.StepFor(2);  // until the menu is there, to be covered
        Node& screen = Node::Create("Screen");
        // High enough to lie over the menu, whose pixels would otherwise be read.
        screen.Add<Canvas>().order = 10'000;
        MakeUiNode("Ground", screen).Add<Image>().SetColor(kBlack);
        Node& square = MakeUiNode("Square", screen);
        Rectangle::Of(square)->SetPlace(place);
        view = Template::Load(key)->Instantiate<AvatarLayeredPreviewView>(&square);
    }
    void Wear(std::vector<std::string> parts) {
        std::vector<AvatarLayerSprite> sprites;
        for (const std::string& part : parts) {
            // What stands before the slash is the layer's alias: "Shirts/star" goes to "Shirts".
            // Each part gets green, so green on screen means paint.
            sprites.push_back({part.substr(0, part.find('/')), Sprite::Load("Avatar/" + part), kGreen.ToColor()});
        }
        view->ApplySprites(sprites);
    }
    // Pixel rows count from the bottom: 500, 755 is read at 250, 162.
    static Rgba8 At(int x, int y) { return FrameLoop::ReadPixel(x / 2, 539 - y / 2); }

    GameApp game{OpenOffscreen(960, 540)};
    FrameLoop& loop = game.loop;
    AvatarLayeredPreviewView* view = nullptr;
};

TEST_F(AvatarLayerImageTests, OnlyThePaintIsTintedAndANewPartIsThereInTheSameFrame) {
    Make("UI/Parts/Avatar", "left top 1000 1000 0 0");
    Wear({"Body/skin3", "Shirts/star"});
    loop.StepFor(0.2);
    EXPECT_EQ(At(570, 720), kGreen);
    EXPECT_EQ(At(500, 755), kLine);
    EXPECT_EQ(At(500, 655), Rgba8{});  // the star
    EXPECT_EQ(At(560, 220), kSkin);

    Wear({"Body/skin3", "Shirts/star", "Hair_Front/bob"});
    // A single step, so the hair must be drawn without waiting for a worker.
    loop.Step();
    EXPECT_EQ(At(560, 220), kGreen);
}

TEST_F(AvatarLayerImageTests, NobodyIsSeenHalfDressed) {
    Make("UI/Parts/Avatar", "left top 1000 1000 0 0");
    Wear({"Hair_Back/bob", "Body/skin3", "Bottoms/jeans", "Shirts/star", "Eyes/round", "Mouth/cat", "Hair_Front/bob"});
    for (int frame = 0; frame < 10; ++frame) {
        loop.Step();
        // Skin and hair must be both there or both missing in each frame.
        EXPECT_EQ(At(500, 340) == kSkin, At(560, 220) == kGreen) << frame;
        EXPECT_EQ(At(500, 340) == kSkin, At(260, 460) == kGreen) << frame;
    }
    // Without this the loop would also pass if nothing ever appeared.
    EXPECT_EQ(At(500, 340), kSkin);
}

TEST_F(AvatarLayerImageTests, APortraitIsCutRound) {
    // At this size and place the scale is 1 and the box lies where the full avatar's would, so the
    // points mean the same as above.
    Make("UI/Parts/AvatarPortrait", "left top 640 640 180 -20");
    Wear({"Body/skin3", "Shirts/star"});
    loop.StepFor(0.2);
    EXPECT_EQ(At(560, 600), kGreen);
    // About 326 from the centre at 500, 340: outside the radius of 320, though still within the
    // square. The point before it is about 267 away.
    EXPECT_EQ(At(580, 656), kGround);
    // Below the square; the full avatar shows green paint here.
    EXPECT_EQ(At(570, 720), kGround);
}

}  // namespace
}  // namespace quenrel

/*
 * Dresses a small avatar of two known layers and one unknown image, then undresses it again, to
 * check which sprite each image ends up with.
 */
#include "Game/Avatar/Layers/AvatarLayeredPreviewView.h"

#include <gtest/gtest.h>

#include "Engine/Graphics/Texture.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Scene/Node.h"

namespace quenrel {
namespace {

TEST(AvatarLayeredPreviewView, ShowsWhatIsWornAndAlwaysABody) {
    const FrameLoop loop;
    const auto picture = [] { return Sprite::From(Texture::From(Bitmap(1, 1))); };
    Node& node = Node::Create("Avatar");
    const auto layer = [&node](const char* name) { return &Node::Create(name, &node).Add<Image>(); };
    Image *body = layer("Body"), *shoes = layer("Shoes"), *tail = layer("Tail");
    const auto own = picture(), boots = picture(), robot = picture();
    // The sprites are set before the view is added, because it takes what it finds then as the
    // template's own.
    body->SetSprite(own);
    shoes->SetSprite(picture());
    auto& avatar = node.Add<AvatarLayeredPreviewView>();
    EXPECT_EQ(body->GetSprite(), own);
    EXPECT_FALSE(shoes->GetNode().IsActive());

    // The spaces around "Shoes" are trimmed before the search, so the boots still find their
    // image.
    avatar.ApplySprites({{" Shoes ", boots, kBlack}, {"Body", robot, kWhite}, {"Tail", boots, kWhite}});
    EXPECT_EQ(body->GetSprite(), robot);
    EXPECT_EQ(shoes->GetSprite(), boots);
    EXPECT_EQ(shoes->GetColor(), kBlack);
    EXPECT_TRUE(shoes->GetNode().IsActive());
    EXPECT_FALSE(tail->GetNode().IsActive());  // there is no such layer

    // Shoes are missing from this list and are hidden by the Clear in ApplySprites; the body has
    // no sprite and falls back to its own.
    avatar.ApplySprites({{"Body", nullptr, kWhite}});
    EXPECT_EQ(body->GetSprite(), own);
    EXPECT_FALSE(shoes->GetNode().IsActive());
}

}  // namespace
}  // namespace quenrel

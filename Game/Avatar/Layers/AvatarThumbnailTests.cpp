/*
 * Checks the rectangles in which thumbnails are drawn, first for single sprites and then for
 * layers that share one box. The expected numbers follow from the graphic's default padding,
 * threshold and enlargement limit.
 */
#include "Engine/Testing/UiTests.h"
#include "Game/Avatar/Layers/AvatarCompositeThumbnailView.h"

namespace quenrel {
namespace {

using AvatarThumbnail = UiTest;

// A clear picture of 200 x 400, or 2 x 4 units, with something in this part of it.
std::shared_ptr<Sprite> Picture(int left, int bottom, int width, int height) {
    Bitmap bitmap(200, 400);
    for (int y = bottom; y < bottom + height; ++y) {
        for (int x = left; x < left + width; ++x) bitmap.At(x, y) = {};
    }
    return Sprite::From(Texture::From(std::move(bitmap)));
}

MATCHER_P(IsAbout, rect, "") {
    return Distance(arg.Min(), rect.Min()) < 0.01f && Distance(arg.Max(), rect.Max()) < 0.01f;
}

TEST_F(AvatarThumbnail, FitsWhatCanBeSeenButDoesNotBlowItUp) {
    // The first is limited by its width, 200 - 2 * 8 = 184. The second stops at four times its
    // pixels. The third is one pixel under the threshold of 48, so its padding is 18 and 164 are
    // left, less than 4 * 47 = 188. In the last the padding is cut to 9 a side.
    const std::tuple<const char*, std::shared_ptr<Sprite>, Rect> cases[] = {
        {"200 200", Picture(10, 10, 120, 60), {-92, -46, 184, 92}},
        {"200 200", Picture(10, 10, 20, 30), {-40, -60, 80, 120}},
        {"200 200", Picture(10, 10, 47, 47), {-82, -82, 164, 164}},
        {"20 20", Picture(10, 10, 20, 20), {-1, -1, 2, 2}}};
    for (const auto& [place, sprite, drawn] : cases) {
        auto& graphic = Make("Tile", place).Add<AvatarThumbnailGraphic>();
        graphic.SetSprite(sprite);
        EXPECT_THAT(graphic.DrawRect(), IsAbout(drawn));
    }
}

TEST_F(AvatarThumbnail, PartsKeepTheirPlacesAndGraphicsAreUsedAgain) {
    Node& node = Make("Tile", "200 200");
    auto& tile = node.Add<AvatarCompositeThumbnailView>();
    const auto upper = Picture(50, 200, 100, 100), lower = Picture(50, 100, 100, 100);
    // The layer without a sprite gets no graphic. The other two span 100 x 200 pixels together,
    // which fits as 92 x 184, and each takes half of that height.
    tile.SetLayers({{"a", upper, kBlack}, {"b", nullptr, kWhite}, {"c", lower, kWhite}});
    const auto graphics = node.GetAllBelow<AvatarThumbnailGraphic>();
    ASSERT_EQ(graphics.size(), 2u);
    EXPECT_THAT(graphics[0]->DrawRect(), IsAbout(Rect{-46, 0, 92, 92}));
    EXPECT_THAT(graphics[1]->DrawRect(), IsAbout(Rect{-46, -92, 92, 92}));
    EXPECT_EQ(graphics[0]->GetColor(), kBlack);

    tile.SetLayers({{"b", nullptr, kWhite}});
    EXPECT_FALSE(node.IsActive());
    tile.SetLayers({{"c", lower, kWhite}});
    EXPECT_TRUE(node.IsActive());
    // The same graphics in the same order: none was added or replaced while the tile was empty.
    EXPECT_EQ(node.GetAllBelow<AvatarThumbnailGraphic>(), graphics);
    // The shared box is now that of the lower part alone, so it fills the padded tile.
    EXPECT_THAT(graphics[0]->DrawRect(), IsAbout(Rect{-92, -92, 184, 184}));
    EXPECT_FALSE(graphics[1]->GetSprite() || graphics[1]->GetNode().IsActive());
}

}  // namespace
}  // namespace quenrel

/*
 * Checks PNG files, textures, sprites, the overlay and tile maps, mostly by reading back pixels.
 * SpriteTest writes its pictures into a temporary folder, and its tests add them before they open
 * it. Where drawing is involved, a Stage supplies the camera and the frames; vector pictures are
 * made by workers, so such tests have to step through some frames, asking for the picture in each,
 * before they can expect a texture.
 */
#include <gtest/gtest.h>
#include <libdeflate.h>
#include <png.h>
#include <sys/resource.h>

#include <fstream>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Log.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Graphics/Painting/Overlay.h"
#include "Engine/Graphics/TileMap.h"
#include "Engine/Testing/StageTests.h"

namespace quenrel {
namespace {

void Write(const Path& file, std::string_view text) { std::ofstream(file, std::ios::binary) << text; }

// An alpha of 0 stands for one that grows with x, from clear in the first column. Bytes wrap
// around: at x = 40 red is 280 - 256 = 24.
Bitmap Gradient(int width, int height, int alpha) {
    Bitmap bitmap(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            auto byte = [](int v) { return static_cast<uint8_t>(v); };
            bitmap.At(x, y) = {byte(x * 7), byte(y * 5), byte(x + y), byte(alpha ? alpha : x)};
        }
    }
    return bitmap;
}

TEST(Png, ReadsBackWhatItWrote) {
    for (const Bitmap& bitmap :
         {Gradient(31, 17, 255), Gradient(31, 17, 0), Gradient(1, 1, 7), Gradient(300, 2, 255)}) {
        const std::string png = EncodePng(bitmap);
        const std::optional<Bitmap> back = DecodePng(png);
        ASSERT_TRUE(back);
        EXPECT_EQ(back->width, bitmap.width);
        EXPECT_EQ(back->pixels, bitmap.pixels);
        // Cut off at nothing, right after the width in the header, in the middle, and 14 bytes
        // before the end. The closing chunk takes 12, so the last cut goes into the check sum of
        // the chunk before.
        for (const size_t length : {size_t{0}, size_t{20}, png.size() / 2, png.size() - 14}) {
            EXPECT_FALSE(DecodePng(png.substr(0, length))) << length << " bytes of it";
        }
    }
}

TEST(Png, RefusesHugePictures) {
    std::string png = EncodePng(Gradient(2, 2, 255));
    // The width takes bytes 16 to 19, the highest first: 0x7F02 is 127 * 256 + 2.
    png[18] = 0x7F;  // the width says 32,514
    EXPECT_FALSE(DecodePng(png));
}

TEST(Png, MakesNoRoomForPixelsThatTheFileCannotHold) {
    std::string png = EncodePng(Gradient(1, 1, 255));
    png[18] = png[22] = 0x0F;  // 3,841 x 3,841, under a sound check sum
    // The sum covers the header chunk's type and data, 4 + 13 bytes from byte 12 on, and is stored
    // right behind them at 29, the highest byte first.
    const uint32_t sum = libdeflate_crc32(0, &png[12], 17);
    for (size_t i = 0; i < 4; ++i) png[29 + i] = static_cast<char>(sum >> (24 - 8 * i));
    // The peak never falls, so the difference shows only what went beyond it. In Linux it is in
    // kilobytes; the pixels of 3,841 x 3,841 at four bytes each would take more than 57,000.
    const auto peakKilobytes = [] {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss;
    };
    const long before = peakKilobytes();
    EXPECT_FALSE(DecodePng(png));
    EXPECT_LT(peakKilobytes() - before, 10'000);
}

// As other programs write it.
std::string ForeignPng(const Bitmap& bitmap, int depth, int interlace) {
    std::vector<std::vector<png_byte>> rows;
    // A Bitmap begins with its lowest row, a PNG with its top one.
    for (int y = bitmap.height; y-- > 0;) {
        std::vector<png_byte>& row = rows.emplace_back();
        for (int x = 0; x < bitmap.width; ++x) {
            const Rgba8 p = bitmap.At(x, y);
            // At 16 bits the byte is simply doubled: 0x12 becomes 0x1212, which is the same share
            // of the full range and so gives 0x12 again at 8 bits.
            for (const png_byte channel : {p.r, p.g, p.b, p.a}) row.insert(row.end(), depth / 8, channel);
        }
    }
    std::vector<png_bytep> starts;
    for (std::vector<png_byte>& row : rows) starts.push_back(row.data());

    std::string file;
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    const auto append = [](png_structp to, png_bytep bytes, size_t count) {
        static_cast<std::string*>(png_get_io_ptr(to))->append(bytes, bytes + count);
    };
    // libpng hands each piece to append, which finds the string through the io pointer. There is
    // nothing to flush.
    png_set_write_fn(png, &file, append, [](png_structp) {});
    png_set_IHDR(png, info, bitmap.width, bitmap.height, depth, PNG_COLOR_TYPE_RGBA, interlace, 0, 0);
    png_set_rows(png, info, starts.data());
    png_write_png(png, info, 0, nullptr);
    png_destroy_write_struct(&png, &info);
    return file;
}

TEST(Png, ReadsDeepAndInterlacedPictures) {
    // With an alpha that varies, a mistake in any of the four channels would show.
    const Bitmap bitmap = Gradient(31, 17, 0);
    for (const int depth : {8, 16}) {
        for (const int interlace : {PNG_INTERLACE_NONE, PNG_INTERLACE_ADAM7}) {
            EXPECT_EQ(DecodePng(ForeignPng(bitmap, depth, interlace)).value().pixels, bitmap.pixels)
                << depth << " bits, interlaced " << interlace;
        }
    }
}

TEST(Texture, KeepsItsPixelsThroughDevices) {
    const Bitmap bitmap = Gradient(20, 10, 255);
    const auto texture = Texture::From(bitmap);
    // Each round has a stage of its own while the texture outlives them both, so the second has to
    // get the pixels anew.
    for (int i = 0; i < 2; ++i) {
        Stage stage(100, 100);
        const auto sprite = Sprite::From(texture, {0, 0}, 10);
        Node::Create("Picture").Add<SpriteRenderer>().SetSprite(sprite);  // half a pixel each
        // At ten pixels of the texture to a unit, (1.25, 0.55) is the middle of pixel (12, 5),
        // whose red is 84.
        EXPECT_NEAR(stage.ShownAt({1.25f, 0.55f}).r, bitmap.At(12, 5).r, 8);
        EXPECT_EQ(texture->Read().pixels, bitmap.pixels);
    }
    EXPECT_EQ(texture->Read().pixels, bitmap.pixels);
}

class SpriteTest : public testing::Test {
protected:
    SpriteTest() { std::filesystem::create_directories(_folder / "Pictures"); }

    void AddSvg(const std::string& name, std::string_view content) {
        // The view box is what makes each of these pictures 40 x 20 in size.
        Write(_folder / "Pictures" / (name + ".svg"),
              "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 40 20'>" + std::string(content) + "</svg>");
    }
    void Open() { Resources::Open(_folder); }
    // As a list does: in every frame, for what is in view.
    static Sprite::View Show(Stage& stage, const Sprite& sprite, Vec2 size, int frames) {
        for (int i = 0; i < frames; ++i) {
            sprite.At(size);
            stage.loop.Step();
        }
        return sprite.At(size);
    }

    TemporaryFolder _folder;
};

TEST_F(SpriteTest, VectorPicturesAreAsSharpAsTheyAreShown) {
    // SVG counts y downwards, so this is the upper right quarter. At 80 x 40 it fills x from 40
    // and, counted from below, y from 20, which is why (41, 39) is red and (41, 19) is clear.
    AddSvg("Half", "<rect x='20' y='0' width='20' height='10' fill='#f00'/>");
    Open();
    Stage stage(100, 100);
    const auto sprite = Sprite::Load("Pictures/Half");
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->Size(), (Vec2{40, 20}));
    EXPECT_EQ(sprite, Sprite::Load("Pictures/Half"));
    EXPECT_FALSE(sprite->At({80, 40}).texture) << "workers are still at it";
    const auto texture = Show(stage, *sprite, {80, 40}, 3).texture;
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->Width(), 80);
    EXPECT_EQ(texture->Read().At(41, 39), (Rgba8{255, 0, 0, 255})) << "the upper right quarter";
    EXPECT_EQ(texture->Read().At(41, 19).a, 0);
    // One frame at a new size still gets the old texture; five more bring the sharp one.
    EXPECT_EQ(Show(stage, *sprite, {200, 100}, 1).texture, texture) << "good enough for a size that passes by";
    EXPECT_EQ(Show(stage, *sprite, {200, 100}, 5).texture->Width(), 200);
    // The first question gets an empty rectangle, and the answer is there a frame later, in
    // fractions of the picture from the lower left.
    EXPECT_EQ(sprite->VisiblePart(), Rect{});
    stage.loop.Step();
    EXPECT_EQ(sprite->VisiblePart(), (Rect{0.5f, 0.5f, 0.5f, 0.5f}));
}

// Nine attempts may log two lines in all: a missing picture is no error, and a broken one is
// reported only the first time.
TEST_F(SpriteTest, WhatIsMissingOrBrokenIsNoneAndOneLine) {
    AddSvg("Torn", "<rect");
    Write(_folder / "Pictures/Torn2.png", "\x89PNG, but no more");
    Open();
    LogCapture log;
    for (int i = 0; i < 3; ++i) {
        for (const char* key : {"Pictures/Missing", "Pictures/Torn", "Pictures/Torn2"}) EXPECT_FALSE(Sprite::Load(key));
    }
    EXPECT_EQ(log.Count("Torn.svg"), 1);
    EXPECT_EQ(log.Count("Torn2"), 1);
    EXPECT_EQ(log.Lines().size(), 2);
}

TEST_F(SpriteTest, WhatOneFolderLacksIsFoundInTheNext) {
    const TemporaryFolder empty;
    Resources::Open(empty);
    // This failure mustn't stick to the key, which is asked for again once the other folder is
    // open.
    EXPECT_FALSE(Sprite::Load("Pictures/Dot"));
    AddSvg("Dot", "<circle r='10'/>");
    Open();
    EXPECT_TRUE(Sprite::Load("Pictures/Dot"));
}

// A menu that is scrolled to its end and back: what has gone out of view gives its memory back.
TEST_F(SpriteTest, PicturesOutOfViewAreLetGo) {
    constexpr int kTiles = 60, kInView = 5;
    for (int i = 0; i < kTiles; ++i) AddSvg(std::to_string(i), "<circle r='10'/>");
    Open();
    Stage stage(100, 100);
    std::vector<std::shared_ptr<Sprite>> tiles;
    for (int i = 0; i < kTiles; ++i) tiles.push_back(Sprite::Load("Pictures/" + std::to_string(i)));
    // Weak, so that the test itself doesn't keep the textures alive.
    std::vector<std::weak_ptr<Texture>> seen;
    // The view moves on by one tile at a time, from tiles 0 to 4 up to 55 to 59, and stays for
    // five frames, so that the workers can keep up.
    for (int first = 0; first <= kTiles - kInView; ++first) {
        for (int frame = 0; frame < 5; ++frame) {
            for (int i = first; i < first + kInView; ++i) {
                if (const auto texture = tiles[i]->At({400, 200}).texture) seen.push_back(texture);
            }
            stage.loop.Step();
        }
    }
    stage.loop.StepFor(3);
    // Without enough textures seen, the check below would prove nothing.
    EXPECT_GT(seen.size(), kTiles);
    EXPECT_TRUE(std::ranges::all_of(seen, [](const auto& texture) { return texture.expired(); }));
}

TEST_F(SpriteTest, AnIconStaysButNotInEverySizeThatItEverHad) {
    AddSvg("Icon", "<circle r='10'/>");
    Open();
    Stage stage(100, 100);
    const std::shared_ptr<Sprite> icon = Sprite::Load("Pictures/Icon");
    std::vector<std::weak_ptr<Texture>> seen;
    // 150 widths, each shown for six frames, so that a texture is made for it before the next
    // comes.
    for (float width = 100; width < 250; ++width) {
        for (int frame = 0; frame < 6; ++frame) {
            icon->At({width, 60});
            stage.loop.Step();
        }
        seen.push_back(icon->At({width, 60}).texture);
    }
    stage.loop.StepFor(3);
    // The first size is gone, while the last stays although nobody has asked for it during the
    // final steps.
    EXPECT_TRUE(seen.front().expired());
    EXPECT_FALSE(seen.back().expired());
}

TEST(Overlay, LiesOverTheWorldAndDrawsOnlyWhatChanged) {
    Stage stage(100, 100);
    stage.loop.Step();
    auto square = [](float x, Color color) {
        const Rgba8 c = Rgba8::From(color);
        const Vertex corners[] = {
            {{x, 10}, {}, c, {}}, {{x, 20}, {}, c, {}}, {{x + 10, 20}, {}, c, {}}, {{x + 10, 10}, {}, c, {}}};
        const uint32_t quad[] = {0, 1, 2, 0, 2, 3};
        Overlay::Draw(nullptr, corners, quad);
    };
    auto frame = [&](float x, Color color) {
        Overlay::Begin();
        square(10, {1, 0, 0, 1});
        // Only the square drawn after this is clipped: at x = 40 it shows up to 45, so 42 is blue
        // and 47 is background.
        Overlay::SetClip({0, 0, 45, 100});
        square(x, color);
        return Graphics::Paint();
    };
    frame(40, {0, 0, 1, 1});
    EXPECT_EQ(Graphics::ReadPixel(15, 15), (Rgba8{255, 0, 0, 255}));
    EXPECT_EQ(Graphics::ReadPixel(42, 15), (Rgba8{0, 0, 255, 255}));
    EXPECT_EQ(Graphics::ReadPixel(47, 15), (Rgba8{255, 255, 255, 255})) << "clipped";
    EXPECT_TRUE(frame(40, {0, 0, 1, 1}).empty());
    // The blue square leaves 40 to 45 and appears at 30 to 40. With the pixel around each shape
    // that is one rectangle from 29 on, well clear of the red one, which ends at 20.
    const auto changed = frame(30, {0, 0, 1, 1});
    ASSERT_EQ(changed.size(), 1);
    EXPECT_GE(changed[0].x, 28) << "the red square is as it was";
    EXPECT_EQ(Graphics::ReadPixel(42, 15), (Rgba8{255, 255, 255, 255}));
}

TEST(TileMap, PaintsCellsWhereverTheyAre) {
    Stage stage(100, 100);
    stage.camera.background = kBlack;
    Node& root = Node::Create("Grid");
    root.Add<Grid>().cellSize = {0.2f, 0.2f, 1};
    TileMap& map = Node::Create("Map", &root).Add<TileMap>();
    // At five pixels of the texture to a unit, one of them is 0.2 wide and fills a cell.
    const auto tile = std::make_shared<Tile>(Tile{Sprite::From(Texture::White(), {0.5f, 0.5f}, 1 / 0.2f)});
    // Cells are rounded down, not towards zero: -0.01 belongs to cell -1.
    EXPECT_EQ(map.WorldToCell({-0.01f, 0.21f}), (Cell{-1, 1}));
    EXPECT_EQ(map.CellToWorld({-1, 1}).x, -0.2f);

    for (int x = -8; x < 8; ++x) map.SetTile({x, 0}, tile);
    // Close to the ends of what an int holds; the cells near the middle have to be painted
    // nonetheless.
    map.SetTile({2'000'000'000, -2'000'000'000}, tile);
    map.SetCellColor({3, 0}, {1, 0, 0, 1});
    const Bitmap shown = stage.Shown();
    // Each cell is two pixels wide, so the sixteen reach from 34 to 66, and the outermost pixel on
    // either side is left out. Cell 3 begins at 50 + 3 * 2 = 56.
    for (int x = 50 - 16 + 1; x < 50 + 16 - 1; ++x) {
        const Rgba8 seen = shown.At(x, 51);
        EXPECT_EQ(seen, x == 56 || x == 57 ? (Rgba8{255, 0, 0, 255}) : (Rgba8{255, 255, 255, 255})) << x;
    }
}

TEST(TileMap, CellsThatOutgrowTheirPlaceLeaveNothingBeside) {
    Stage stage(240, 180);
    // The same scene rendered into a target of its own is the measure for what the stage shows.
    RenderTarget fresh(240, 180);
    TileMap& map = Node::Create("Map").Add<TileMap>();
    const auto tile = std::make_shared<Tile>(Tile{Sprite::From(Texture::White(), {0.5f, 0.5f}, 1)});
    // At 1.3 a tile reaches 0.15 beyond its cell on each side; when it shrinks again, that rim has
    // to be cleaned up too.
    constexpr std::pair<float, float> kPops[] = {{0.1f, 0}, {0.7f, 0.5f}, {1.3f, 1}, {1.1f, 1}, {1, 1}};  // size, alpha
    for (int frame = 0; frame < 12; ++frame) {
        // Scatters the tiles: frames 0, 1 and 2 give (-5, -3), (0, 0) and (5, 3). In the first
        // frames the older numbers are negative, and their cells lie further left than any tile.
        const auto at = [](int cell) { return Cell{cell * 5 % 11 - 5, cell * 3 % 7 - 3}; };
        map.SetTile(at(frame), tile);
        for (int age = 0; age < 5; ++age) {
            const auto [size, alpha] = kPops[age];
            map.SetCellTransform(at(frame - age), Mat4::Pose({}, {}, {size, size, 1}));
            map.SetCellColor(at(frame - age), kBlack.WithAlpha(alpha));
        }
        const Bitmap shown = stage.Shown();
        stage.camera.Render(fresh);
        ASSERT_LE(Difference(shown, fresh.Read()), 3) << frame;
    }
}

TEST(TileMap, NoLinesShowBetweenCells) {
    Stage stage(200, 200);
    stage.camera.background = kBlack;
    Node& root = Node::Create("Grid");
    root.Add<Grid>().cellSize = {0.6f, 0.6f, 1};
    TileMap& map = Node::Create("Map", &root).Add<TileMap>();
    const auto tile = std::make_shared<Tile>(Tile{Sprite::From(Texture::White(), {0.5f, 0.5f}, 1 / 0.6f)});
    for (int x = -9; x < 9; ++x) {
        for (int y = -9; y < 9; ++y) map.SetTile({x, y}, tile);
    }
    for (int i = 0; i < 50; ++i) {
        // Size and position change in small steps, so that the edges between cells fall on ever
        // different fractions of a pixel. Where two tiles didn't quite meet, the black behind them
        // would pull red below 255.
        stage.camera.orthographicSize = 2.25f + 0.01f * static_cast<float>(i);
        stage.camera.GetNode().SetLocalPosition({0.017f * static_cast<float>(i), 0.1f});
        const Bitmap shown = stage.Shown();
        EXPECT_TRUE(std::ranges::all_of(shown.pixels, [](Rgba8 p) { return p.r == 255; })) << i;
    }
}

}  // namespace
}  // namespace quenrel

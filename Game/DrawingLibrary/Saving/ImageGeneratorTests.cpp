/*
 * Draws strokes with a real drawer on an offscreen device, lets the loop run the captures and
 * examines the pixels that come out. The tests cover framing and layers, effects caught at a bad
 * moment, captures that overlap, drawings that need several frames, and restarts and cancellation.
 * Most of them compare with the paper, with a picture taken earlier, or with a count of colour
 * changes.
 */
#include "Game/DrawingLibrary/Saving/ImageGenerator.h"

#include <gtest/gtest.h>

#include "Engine/Graphics/Painting/Device.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlaybackService.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/Infrastructure/Assets/PathProvider.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

class ImageGeneratorTests : public DrawingFixture {
protected:
    ImageGeneratorTests() : DrawingFixture(OpenOffscreen(640, 360)) {
        _paths.Initialize();
        images.Initialize(&_paths);
        drawer.Initialize(&router, &camera);
        const auto ink = PlainInk(0.5f);
        ink->lineMaterial = Material::Make(Shader::Ink);
        drawer.ApplySettings(ink, 0);
        drawer.Activate();
        // Every finished stroke lands in `lines`, the list that the tests hand to the generator.
        // Tests with a brush of their own clear it first.
        drawer.LineDrawn.Subscribe(&drawer, [this](const auto& line) { lines.push_back(line); });
        Stroke({200, 100}, {500, 300});
        Stroke({200, 300}, {210, 300});
    }
    // The capture needs the end of a frame and the file a worker, so the loop has to run before
    // the result is read. If decoding fails, a blank picture of the right size lets the pixel
    // loops go on after the failed check.
    Bitmap Share(bool neon) {
        const Task<std::string> task = images.GenerateImageForShareAsync(lines, neon, {});
        loop.StepFor(0.1);
        const std::optional<Bitmap> picture = DecodePng(Files::Read(task.Result()));
        EXPECT_TRUE(picture && picture->width == 700 && picture->height == 700);
        return picture.value_or(Bitmap(700, 700));
    }

    ImageGenerator images;
    LineMeshDrawer& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    std::vector<std::shared_ptr<DrawnLine>> lines;

private:
    PathProvider _paths;
};

TEST_F(ImageGeneratorTests, ShowsEveryStrokeAndNothingElse) {
    // A white sprite that belongs to no stroke. The neon picture, with its black paper, is the one
    // that can give it away.
    Node::Create("Hint").Add<SpriteRenderer>().SetSprite(Sprite::From(Texture::White(), {0.5f, 0.5f}, 0.01f));
    for (const bool neon : {false, true}) {
        const Rgba8 paper = neon ? Rgba8{0, 0, 0, 255} : Rgba8{255, 255, 255, 255};
        const Bitmap picture = Share(neon);
        // Left and right start at the opposite edges, so that the first inked pixel sets both.
        int left = 700, right = 0, inked = 0;
        for (int y = 0; y < 700; ++y) {
            for (int x = 0; x < 700; ++x) {
                if (picture.At(x, y) == paper) continue;
                ++inked;
                left = std::min(left, x), right = std::max(right, x);
            }
        }
        EXPECT_GT(inked, 10000);
        EXPECT_GT(left, 20) << "a margin";
        EXPECT_LT(right, 680);
        EXPECT_LT(right - left, 690);
        // The margins leave the strokes' bounds at most 700 / 1.1025, about 635 columns, and
        // slightly less for the fixed 0.1.
        EXPECT_GT(right - left, 560) << "the drawing fills the picture";
    }
    EXPECT_EQ(World::Current().FindNode("TempCam"), nullptr);
    for (const auto& line : lines) EXPECT_EQ(line->SceneObject()->RenderLayer(), kDefaultLayer);
}

TEST_F(ImageGeneratorTests, LightningIsWholeAtWhateverMomentThePictureIsTaken) {
    const auto ink = PlainInk(0.2f);
    ink->lineMaterial = Material::Make(Shader::Ink);
    ink->animationType = LineAnimationType::LightningForkLine;
    drawer.ApplySettings(ink, 0);
    lines.clear();
    Stroke({250, 180}, {390, 180});
    for (int moment = 0; moment < 8; ++moment) {
        const auto preview = images.GeneratePreviewAsync(lines, false, {});
        // The waits grow by 0.1, so the requests come at 0, 0.05, 0.2, 0.45 seconds and so on, and
        // don't keep step with the effect.
        loop.StepFor(0.05 + 0.1 * moment);
        const Bitmap picture = preview.Result()->Read();
        const auto isInked = [](Rgba8 p) { return std::min({p.r, p.g, p.b}) < 100; };
        EXPECT_GT(std::ranges::count_if(picture.pixels, isInked), 1000) << moment;
    }
}

TEST_F(ImageGeneratorTests, ALampIsLitInThePictureAndStaysDarkOnThePage) {
    const auto ink = PlainInk(0.2f);
    ink->lineMaterial = Material::Make(Shader::Ink);
    ink->lineColor = kWhite;
    ink->animationType = LineAnimationType::Flicker;
    drawer.ApplySettings(ink, 0);
    lines.clear();
    Stroke({250, 180}, {390, 180});
    // The ink is white, so its red channel alone tells how bright the lamp is.
    const auto brightness = [&] {
        return lines[0]->SceneObject()->Get<MeshStroke>()->Renderer()->Properties().GetColor("_BaseColor")->r;
    };
    // The capture has to begin while the lamp is dark, or the test would pass without LightUp.
    ASSERT_TRUE(loop.StepUntil([&] { return brightness() < 0.5f; }));
    const auto preview = images.GeneratePreviewAsync(lines, true, {});
    ASSERT_TRUE(loop.StepUntil([&] { return preview.IsDone(); }));
    const auto isLit = [](Rgba8 p) { return p.r > 200; };
    EXPECT_GT(std::ranges::count_if(preview.Result()->Read().pixels, isLit), 1000);
    // One more frame gives the flicker its turn after the capture has lit the lamp.
    loop.Step();
    EXPECT_LT(brightness(), 0.5f);
}

TEST_F(ImageGeneratorTests, EyesAreOpenAtWhateverMomentThePictureIsTaken) {
    // The picture to compare with, taken before the stroke becomes part of an animation.
    const std::vector<Rgba8> open = Share(false).pixels;
    auto& steps = Node::Create("Steps").Add<DrawnStepsContainer>();
    // The plan moves whole steps, so the stroke must hang below the root of step 0 to blink.
    lines[0]->SceneObject()->SetParent(steps.GetOrCreateStepRoot(0));
    const FinalDrawingAnimationMotionPlan blink{
        .MotionType = FinalMotionType::Scale, .From = {1, 1, 1}, .To = {1, 0.1f, 1}, .Duration = 1};
    const FinalDrawingAnimationPlan plan{
        {}, {}, {{.AnimatedPartType = FinalAnimatedPartType::Eyes, .StepIndices = {0}, .Motions = {blink}}}};
    const auto animation = FinalDrawingAnimationPlaybackService().TryStart(&steps, &plan);
    for (int moment = 0; moment < 6; ++moment) {
        // Share runs the loop for another 0.1, so pictures are asked for at 0.25, 0.6, 0.95, 1.3
        // seconds and so on, at different points of the one-second motion.
        loop.StepFor(0.25);
        EXPECT_TRUE(Share(false).pixels == open) << moment;
    }
}

TEST_F(ImageGeneratorTests, TwoPicturesAtOnceAreEachAsIfAlone) {
    const auto preview = [&](bool neon) { return images.GeneratePreviewAsync(lines, neon, {}); };
    const auto alone = preview(false);
    loop.StepFor(0.1);
    // Both wait for the end of the same frame and use the same strokes, one on the line layer and
    // one on the neon layer. A layer not put back in between would show in either picture.
    const auto first = preview(false), second = preview(true);
    loop.StepFor(0.1);
    EXPECT_EQ(EncodePng(first.Result()->Read()), EncodePng(alone.Result()->Read()));
    EXPECT_EQ(second.Result()->Read().At(0, 0), (Rgba8{0, 0, 0, 255}));
    for (const auto& line : lines) EXPECT_EQ(line->SceneObject()->RenderLayer(), kDefaultLayer);
}

// Each leaves a stripe of the one below. A picture of them takes several frames.
std::vector<LineRenderer*> AddStripes(int count) {
    std::vector<LineRenderer*> stripes;
    for (int i = count - 1; i >= 0; --i) {
        auto& line = Node::Create("Line").Add<LineRenderer>();
        line.SetPositions({{static_cast<float>(i) / 10, 0}, {10, 0}});
        line.SetWidth(10, 10);
        const Color color = i % 2 ? Color{1, 0, 0} : Color{0, 0, 1};
        line.SetColor(color, color);
        line.SetSortingOrder(i);
        stripes.push_back(&line);
    }
    return stripes;
}

TEST_F(ImageGeneratorTests, AFullPageHasAllItsStrokesInTheirOrder) {
    constexpr int kCount = 100;
    lines.clear();
    for (LineRenderer* line : AddStripes(kCount)) lines.push_back(DrawnLine::FromEngineLine(line));
    for (const bool neon : {false, true}) {
        const auto preview = images.GeneratePreviewAsync(lines, neon, {});
        ASSERT_TRUE(loop.StepUntil([&] { return preview.IsDone(); }));
        const Bitmap picture = preview.Result()->Read();
        const auto isRed = [&](int x) { return picture.At(x, 128).r > 128; };
        int changes = 0;
        for (int x = 1; x < picture.width; ++x) changes += isRed(x) != isRed(x - 1);
        // A hundred stripes have 99 borders between red and blue, and one edge of the paper adds
        // the last change. White paper counts as red and differs from the blue stripe on the left.
        // Black paper does not, and differs from the red one on the right.
        EXPECT_EQ(changes, kCount);
    }
}

TEST_F(ImageGeneratorTests, BeginsAgainWhenTheCardMayHaveLostTheFirstHalf) {
    const std::vector<LineRenderer*> stripes = AddStripes(100);
    lines.clear();
    for (LineRenderer* line : stripes) lines.push_back(DrawnLine::FromEngineLine(line));
    const auto preview = images.GeneratePreviewAsync(lines, false, {});
    loop.StepFor(0.05);
    // Some lots are drawn by now and others are not, which is the state the restart is for.
    ASSERT_FALSE(preview.IsDone());
    // The new colour tells the attempts apart: a lot left over from the first would still be red
    // or blue.
    for (LineRenderer* line : stripes) line->SetColor({0, 1, 0}, {0, 1, 0});
    Graphics::DrawAnew();
    ASSERT_TRUE(loop.StepUntil([&] { return preview.IsDone(); }));
    const Bitmap picture = preview.Result()->Read();
    // White and green both have full green, while red and blue have none.
    EXPECT_TRUE(std::ranges::all_of(picture.pixels, [](Rgba8 p) { return p.g == 255; })) << "paper and green";
}

TEST_F(ImageGeneratorTests, MakesNothingOfNothingAndStopsWhenCancelled) {
    const Task<std::string> empty = images.GenerateImageForShareAsync({}, false, {});
    const CancelSource cancel;
    const auto preview = images.GeneratePreviewAsync(lines, false, cancel.Token());
    // No frame has ended yet, so the capture must stop before it makes a camera.
    cancel.Cancel();
    loop.StepFor(0.1);
    EXPECT_EQ(empty.Result(), "");
    EXPECT_TRUE(preview.IsCancelled());
    EXPECT_EQ(World::Current().FindNode("TempCam"), nullptr);
}

}  // namespace
}  // namespace quenrel

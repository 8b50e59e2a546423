#include <gtest/gtest.h>

#include <random>

#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/WorldPainter.h"
#include "Engine/Testing/StageTests.h"

namespace quenrel {
namespace {

std::vector<Vec3> Scribble(std::mt19937& chance, int count) {
    std::uniform_real_distribution<float> place(-5, 5), turn(-0.5f, 0.5f);
    Vec2 at{place(chance), place(chance)};
    float angle = place(chance);
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i) {
        points.emplace_back(at, 10.0f);
        angle += turn(chance);
        at += Vec2{std::cos(angle), std::sin(angle)} * 0.1f;
    }
    return points;
}

Color AnyColor(std::mt19937& chance) {
    std::uniform_real_distribution<float> channel(0, 1);
    return {channel(chance), channel(chance), channel(chance), chance() % 4 == 0 ? 0.5f : 1.0f};
}

void Fade(Renderer& line, const std::shared_ptr<Material>& ink, float opacity) {
    PropertyBlock block;
    block.SetColor("_BaseColor", kWhite.WithAlpha(opacity));
    line.SetMaterial(ink);
    line.SetProperties(block);
}

TEST(Camera, ShowsAllOfFourToThreeOnANarrowerScreen) {
    Stage stage(400, 300);
    Stage::AddLine({{6.2f, 4.5f}, {6.5f, 4.5f}}, 0.4f, kBlack);
    for (int i = 0; i < 30; ++i) stage.loop.Step();  // it has dried
    RenderTarget before(80, 80), after(80, 80);
    stage.camera.orthographicSize = 7;
    stage.camera.Render(before);

    Screen::Set(200, 300, {0, 0, 200, 300});
    stage.camera.Render(after);
    EXPECT_EQ(Difference(before.Read(), after.Read()), 0) << "a capture doesn't depend on the window";
    stage.camera.orthographicSize = 5;
    const Vec2 corner{100 + 6.3f * 15, 150 + 4.5f * 15};
    EXPECT_LT(Distance(stage.camera.WorldToScreen({6.3f, 4.5f}), corner), 0.01f);
    EXPECT_LT(Distance(stage.camera.ScreenToWorld(corner).XY(), Vec2{6.3f, 4.5f}), 0.01f);
    EXPECT_EQ(stage.ShownAt({6.3f, 4.5f}).r, 0);
    EXPECT_EQ(stage.ShownAt({6.3f, 5.5f}).r, 255);
}

// Whatever has changed, stayed, dried, gone or moved: the screen shows what a picture drawn from scratch shows.
void ChangeAndCompare(bool glow) {
    Stage stage(240, 180);
    stage.camera.glow = glow;
    stage.camera.background = glow ? kBlack : kWhite;
    RenderTarget fresh(240, 180);
    std::mt19937 chance(7);
    const auto ink = Material::Make(Shader::Ink), neon = Material::Make(Shader::Neon);
    neon->SetColor("_EmissionColor", {1, 5, 2, 5});
    std::vector<LineRenderer*> lines;
    auto any = [&] { return lines[chance() % lines.size()]; };
    for (int i = 0; i < 20; ++i) lines.push_back(&Stage::AddLine(Scribble(chance, 200), 0.2f, AnyColor(chance)));

    for (int round = 0; round < 120; ++round) {
        const int what = static_cast<int>(chance() % 10);
        switch (what) {
            case 0:
                lines.push_back(&Stage::AddLine(Scribble(chance, 200), 0.2f, AnyColor(chance)));
                lines.back()->SetMaterial(glow ? neon : ink);
                lines.back()->SetSortingOrder(static_cast<int>(chance() % 3));
                break;
            case 1: {
                std::vector<Vec3> points = any()->Positions();
                points.push_back(points.back() + Vec3{0.2f, 0.1f});
                any()->SetPositions(points);
                break;
            }
            case 2:
                if (lines.size() < 5) break;
                std::swap(lines[chance() % lines.size()], lines.back());
                lines.back()->GetNode().Destroy();
                lines.pop_back();
                break;
            case 3:
                any()->SetColor(AnyColor(chance), AnyColor(chance));
                break;
            case 4:
                any()->SetSortingOrder(static_cast<int>(chance() % 5) - 2);
                break;
            case 5:
                any()->SetVisible(chance() % 2);
                break;
            case 6: {
                LineRenderer& line = *any();
                line.SetWorldSpace(false);
                line.GetNode().SetLocalPose({0.1f, 0.2f}, Quat::AboutZ(static_cast<float>(chance() % 20)));
                break;
            }
            case 7:
                stage.camera.orthographicSize = 4 + static_cast<float>(chance() % 3);
                stage.camera.GetNode().SetLocalRotation(Quat::AboutZ(static_cast<float>(chance() % 30)));
                stage.loop.StepFor(0.2);
                break;
            case 8:
                for (size_t i = chance() % lines.size(), end = std::min(i + 6, lines.size()); i < end; ++i) {
                    Fade(*lines[i], ink, chance() % 5 == 0 ? 1 : 0.5f);
                }
                break;
            default:
                stage.loop.StepFor(0.3);  // time to dry
        }
        const Bitmap shown = stage.Shown();
        stage.camera.Render(fresh);
        ASSERT_LE(Difference(shown, fresh.Read()), 3) << "round " << round << ", change " << what;
    }
}

TEST(WorldPainter, KeepsUpWithEveryChange) { ChangeAndCompare(false); }
TEST(WorldPainter, KeepsUpWithEveryChangeOfNeon) { ChangeAndCompare(true); }

// A hint is too light for the picture of the dry strokes below it, and is drawn by itself.
TEST(WorldPainter, AHintStaysAboveStrokesThatDry) {
    Stage stage(240, 180);
    std::mt19937 chance(5);
    Stage::AddLine({{-3, 0}, {3, 0}}, 1, {0, 0, 1, 1}).SetSortingLayer("Layer02");
    for (int round = 0; round < 3; ++round) {
        for (int i = 0; i < 10; ++i) Stage::AddLine(Scribble(chance, 300), 0.2f, kBlack).SetSortingLayer("Layer01");
        Stage::AddLine({{0, -3}, {0, 3}}, 1, {1, 0, 0, 1}).SetSortingLayer("Layer01");
        stage.loop.StepFor(0.5);
        EXPECT_EQ(stage.ShownAt({}), (Rgba8{0, 0, 255, 255}));
        EXPECT_EQ(stage.ShownAt({0, 2}), (Rgba8{255, 0, 0, 255}));
    }
}

TEST(WorldPainter, DrawsOnlyWhatChanged) {
    Stage stage(640, 480);
    std::mt19937 chance(3);
    for (int i = 0; i < 20; ++i) Stage::AddLine(Scribble(chance, 300), 0.2f, kBlack);
    stage.loop.StepFor(0.5);
    EXPECT_TRUE(Graphics::Paint().empty());

    // The tail of a growing line, not the whole of it.
    std::vector<Vec3> points = {{-5, -4}, {-4, -4}};
    LineRenderer& live = Stage::AddLine(points, 0.2f, {1, 0, 0, 1});
    for (int i = 0; i < 40; ++i) {
        points.push_back(points.back() + Vec3{0.2f, 0.2f});
        live.SetPositions(points);
        float area = 0;
        for (const Rect& part : Graphics::Paint()) area += part.width * part.height;
        EXPECT_GT(area, 0);
        if (i > 1) EXPECT_LT(area, 60 * 60);
    }
    stage.loop.StepFor(0.5);
    live.GetNode().SetPosition({1, 0});
    EXPECT_TRUE(Graphics::Paint().empty()) << "its points are the world's, and stay";
}

// Its mesh is handed over from where it has changed, the line comes back across itself, and it may have two layers. Now
// and then it moves.
TEST(WorldPainter, KeepsUpWithALongLineThatGrows) {
    for (const auto [alpha, layers] : {std::pair<uint8_t, uint32_t>{255, 1}, {128, 1}, {128, 2}}) {
        Stage stage(240, 180);
        const auto mesh = std::make_shared<Mesh>();
        auto& line = Node::Create("Line").Add<MeshRenderer>();
        line.mesh = mesh;
        line.SetMaterial(Material::Make(Shader::Ink));
        const auto setPiece = [&](uint32_t piece, float lift) {
            const auto t = static_cast<float>(piece) * 0.03f;
            const Vec3 at{5 * std::sin(t), 4 * std::sin(1.7f * t) + lift, 10};
            const Rgba8 color{200, 0, 0, alpha};
            const Vertex corners[] = {{.position = at, .color = color},
                                      {.position = at + Vec3{0.5f, 0}, .color = color},
                                      {.position = at + Vec3{0, 0.5f}, .color = color}};
            mesh->SetVertices(corners, 3 * piece);
            mesh->SetIndices(std::array{3 * piece, 3 * piece + 1, 3 * piece + 2}, static_cast<int>(piece % layers),
                             3 * (piece / layers));
        };
        RenderTarget fresh(240, 180);
        int largeFrames = 0;
        for (uint32_t piece = 1; piece < 600; ++piece) {
            setPiece(piece - 1, 0);
            setPiece(piece, 0.3f);
            if (piece % 250 == 0) stage.camera.Render(fresh);  // before the screen has had it
            if (piece % 99 == 0) line.GetNode().SetPosition({0.001f * static_cast<float>(piece), 0});
            float area = 0;
            for (const Rect& part : Graphics::Paint()) area += part.width * part.height;
            if (area > 40 * 40) ++largeFrames;
            if (piece % 199 != 0) continue;
            const Bitmap shown = stage.Shown();
            stage.camera.Render(fresh);
            ASSERT_LE(Difference(shown, fresh.Read()), 3) << piece;
        }
        EXPECT_LT(largeFrames, 20) << "only its tail is drawn anew, " << layers;
    }
}

// Two parts with much see-through ink, which takes long to draw.
struct HeavyPage : Stage {
    explicit HeavyPage(int strokes) : Stage(400, 300) {
        std::mt19937 chance(11);
        for (Node*& part : parts) {
            part = &Node::Create("Part");
            for (int i = 0; i < strokes; ++i) {
                LineRenderer& line = AddLine(Scribble(chance, 60), 0.5f, AnyColor(chance).WithAlpha(0.5f));
                line.SetMaterial(Material::Make(Shader::Ink));
                line.SetWorldSpace(false);
                line.GetNode().SetParent(part);
            }
        }
    }
    // Of the screen after one more frame from a picture that is drawn from scratch, for an average pixel.
    double DifferenceFromTruth() {
        loop.Step();
        const Bitmap truth = Truth();
        double sum = 0;
        int count = 0;
        for (int y = 2; y < truth.height; y += 5) {
            for (int x = 2; x < truth.width; x += 5, ++count) {
                sum += std::abs(FrameLoop::ReadPixel(x, y).g - truth.At(x, y).g);
            }
        }
        return sum / count;
    }
    Bitmap Truth() {
        camera.Render(fresh);
        return fresh.Read();
    }
    std::array<Node*, 2> parts{};
    RenderTarget fresh{400, 300};
};

// They turn, grow from nothing and cross each other.
TEST(WorldPainter, HeavyPartsMoveAsPictures) {
    HeavyPage page(40);
    const auto& parts = page.parts;
    page.loop.StepFor(0.5);
    EXPECT_LT(page.DifferenceFromTruth(), 0.5);
    for (int frame = 0; frame < 60; ++frame) {
        const float t = static_cast<float>(frame) / 20;
        parts[0]->SetLocalPose({0.3f * t, 0}, Quat::AboutZ(20 * t));
        parts[1]->SetLocalPose({}, Quat::AboutZ(-10 * t), Vec3{1, 1, 1} * std::min(t, 1.0f));
        if (frame == 40) parts[0]->Children()[3]->Destroy();
        ASSERT_LT(page.DifferenceFromTruth(), 3) << frame;
    }
    page.loop.StepFor(3);
    EXPECT_LT(page.DifferenceFromTruth(), 0.5) << "at rest it is sharp again";
}

// As some graphics cards do while the machine sleeps. They keep what was loaded, which may change its size.
void SpoilWhatWasDrawn() {
    GLuint framebuffer = 0;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glDisable(GL_SCISSOR_TEST);
    glClearColor(1, 0, 1, 1);
    for (GLuint texture = 1; texture < 1000; ++texture) {
        if (!glIsTexture(texture)) continue;
        GLint hasFixedSize = 0;
        glBindTexture(GL_TEXTURE_2D, texture);
        glGetTexParameteriv(GL_TEXTURE_2D, GL_TEXTURE_IMMUTABLE_FORMAT, &hasFixedSize);
        if (!hasFixedSize) continue;
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    glEnable(GL_SCISSOR_TEST);
    glDeleteFramebuffers(1, &framebuffer);
}

// One part rests, one turns, and a stroke grows below a pen.
TEST(WorldPainter, DrawsAnewWhatTheCardHasLost) {
    for (const bool glow : {false, true}) {
        HeavyPage page(40);
        page.camera.glow = glow;
        std::vector<Vec3> points{{-5, -4}};
        LineRenderer& live = Stage::AddLine(points, 0.2f, kBlack);
        Stage::AddLine({{0, 0}, {1, 1}}, 0.2f, {1, 0, 0}).SetSortingLayer("Layer35");
        for (int frame = 0; frame < 80; ++frame) {
            page.parts[1]->SetLocalRotation(Quat::AboutZ(static_cast<float>(frame)));
            points.push_back(points.back() + Vec3{0.1f, 0.1f});
            live.SetPositions(points);
            if (frame == 30) {
                SpoilWhatWasDrawn();
                Graphics::DrawAnew();
            }
            page.loop.Step();
            if (frame % 10 == 9 && frame != 39) EXPECT_LT(page.DifferenceFromTruth(), 3) << frame;
        }
    }
}

// Meanwhile its strokes are drawn, though coarser.
TEST(WorldPainter, ShowsNothingOfAPictureThatWasDropped) {
    for (const bool glow : {false, true}) {
        HeavyPage page(100);
        page.camera.glow = glow;
        page.loop.StepFor(1);
        SpoilWhatWasDrawn();
        WorldPainter::DropPictures();
        Graphics::DrawAnew();
        EXPECT_LT(page.DifferenceFromTruth(), 20);
    }
}

// More than a frame has time for is there at once, and gets sharp when it rests.
TEST(WorldPainter, AVeryHeavyPageIsSoftUntilItRests) {
    HeavyPage page(300);
    const auto expectSoftAndThenSharp = [&](const char* what) {
        const double difference = page.DifferenceFromTruth();
        EXPECT_GT(difference, 0.5) << what;
        EXPECT_LT(difference, 12) << what;
        page.loop.StepFor(1);
        EXPECT_LT(page.DifferenceFromTruth(), 0.5) << what << ", a while ago";
    };
    expectSoftAndThenSharp("a new page");
    page.camera.orthographicSize *= 0.9f;
    expectSoftAndThenSharp("a zoom");
    for (int i = 0; i < 100; ++i) page.parts[0]->Children()[0]->Destroy();
    expectSoftAndThenSharp("fewer strokes below many");
    page.parts[0]->SetLocalPosition({3, 0});
    expectSoftAndThenSharp("a part that has moved");

    page.camera.orthographicSize *= 0.9f;
    EXPECT_LT(Difference(page.Shown(), page.Truth()), 8) << "whoever asks for a picture gets a sharp one";
}

// A part that turns away from us, and strokes that also move by themselves.
TEST(WorldPainter, HeavyPartsThatNoPictureCanShowMoveAtOnce) {
    for (const bool turnsAway : {true, false}) {
        HeavyPage page(200);
        page.loop.StepFor(0.5);
        for (int frame = 1; frame <= 6; ++frame) {
            for (Node* part : page.parts) {
                const auto angle = static_cast<float>(9 * frame);
                part->SetLocalRotation(turnsAway ? Quat::FromEuler({0, 80 + angle, 0}) : Quat::AboutZ(angle));
                if (turnsAway) continue;
                for (Node* line : part->Children()) line->SetLocalPosition({0.01f * angle, 0});
            }
            page.loop.Step();
            if (frame % 3 == 0) EXPECT_LT(page.DifferenceFromTruth(), 12) << frame << (turnsAway ? " turned away" : "");
        }
    }
}

TEST(WorldPainter, NeighboursFadeAsOnePicture) {
    Stage stage(100, 100);
    const auto ink = Material::Make(Shader::Ink);
    Fade(Stage::AddLine({{-3, 0}, {3, 0}}, 2, {1, 0, 0, 1}), ink, 0.2f);
    LineRenderer& aside = Stage::AddLine({{-4, 4}, {-3, 4}}, 0.5f, kBlack);
    Fade(aside, ink, 0.2f);
    Fade(Stage::AddLine({{0, -3}, {0, 3}}, 2, {0, 0, 1, 1}), ink, 0.2f);
    stage.loop.StepFor(0.5);
    EXPECT_EQ(stage.ShownAt({2, 0}), (Rgba8{255, 204, 204, 255}));
    EXPECT_EQ(stage.ShownAt({}), (Rgba8{204, 204, 255, 255})) << "the red doesn't come up under the blue";
    Fade(aside, ink, 1);
    EXPECT_EQ(stage.ShownAt({}), (Rgba8{204, 163, 214, 255})) << "they are neighbours no more";
}

TEST(WorldPainter, LayerThenOrderThenAge) {
    Stage stage(100, 100);
    auto add = [](std::string_view layer, int order, Color color) {
        LineRenderer& line = Stage::AddLine({{-1, 0}, {1, 0}}, 2, color);
        line.SetSortingLayer(layer);
        line.SetSortingOrder(order);
    };
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    struct Case {
        std::string_view layer;
        int order;
        Color color;
        Rgba8 seen;
    };
    // Each is added on top of those before it, and lies above or below them.
    for (const Case& c : {Case{"Layer02", 0, red, {255, 0, 0, 255}}, Case{"Layer01", 900, green, {255, 0, 0, 255}},
                          Case{"Layer02", 0, blue, {0, 0, 255, 255}}, Case{"Layer02", -1, green, {0, 0, 255, 255}},
                          Case{"No such layer", 99, red, {0, 0, 255, 255}}, Case{"Layer35", 0, green, {0, 255, 0, 255}},
                          Case{"Ants", -5, red, {255, 0, 0, 255}}, Case{"Contour", 5, blue, {255, 0, 0, 255}}}) {
        add(c.layer, c.order, c.color);
        EXPECT_EQ(stage.ShownAt({}), c.seen) << c.layer << " " << c.order;
    }
}

TEST(WorldPainter, DashesAreSeenOnTheirOwnColour) {
    Stage stage(100, 100);
    Stage::AddLine({{-4, 0}, {4, 0}}, 4, {0, 0, 1, 1});
    const auto ants = Material::Make(Shader::Ants);
    ants->SetFloat("_DashLength", 0.5f);
    Stage::AddLine({{-3, 0}, {3, 0}}, 1, {0, 0, 1, 1}).SetMaterial(ants);
    int most = 0, least = 255;
    for (float x = -2; x < 2; x += 0.1f) {
        const int red = stage.ShownAt({x, 0}).r;
        most = std::max(most, red);
        least = std::min(least, red);
    }
    EXPECT_EQ(least, 0);
    EXPECT_EQ(most, 255) << "white lies between them";
}

TEST(WorldPainter, CamerasSeeTheirLayersOnly) {
    Stage stage(100, 100);
    Stage::AddLine({{-1, 0}, {1, 0}}, 2, {1, 0, 0, 1}).GetNode().SetRenderLayer(kLineLayer);
    Stage::AddLine({{-1, 0}, {1, 0}}, 2, {0, 1, 0, 1});
    Stage::AddLine({{-1, 0}, {1, 0}}, 2, {0, 0, 1, 1}).GetNode().SetRenderLayer(kHiddenLayer);
    Camera& other = Node::Create("Other").Add<Camera>();
    other.SetEnabled(false);
    other.cullingMask = 1 << kLineLayer;
    RenderTarget picture(50, 50);
    other.Render(picture);
    EXPECT_EQ(picture.Read().At(25, 25), (Rgba8{255, 0, 0, 255}));
    EXPECT_EQ(stage.ShownAt({}), (Rgba8{0, 255, 0, 255}));
}

TEST(WorldPainter, GlowsAroundNeonOnly) {
    Stage stage(400, 300);
    stage.camera.background = kBlack;
    stage.camera.glow = true;
    LineRenderer& line = Stage::AddLine({{-4, 0}, {4, 0}}, 0.2f, {0, 1, 0, 1});
    EXPECT_EQ(stage.ShownAt({0, 0.25f}), (Rgba8{0, 0, 0, 255})) << "plain ink doesn't";
    line.SetMaterial(Material::Make(Shader::Neon));
    PropertyBlock block;
    block.SetColor("_EmissionColor", {0, 5, 0, 5});
    line.SetProperties(block);
    const Rgba8 core = stage.ShownAt({}), near = stage.ShownAt({0, 0.25f}), far = stage.ShownAt({0, 3});
    EXPECT_GT(core.r, 128) << "white in the middle";
    EXPECT_GT(near.g, 40);
    EXPECT_LT(near.r, 10);
    EXPECT_EQ(far, (Rgba8{0, 0, 0, 255}));
}

}  // namespace
}  // namespace quenrel

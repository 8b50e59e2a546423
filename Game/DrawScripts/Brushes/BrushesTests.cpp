/*
 * Checks the brushes from their configuration to the pixels they leave. The fixture opens an
 * offscreen window and the real resources; the stroke tests draw with a simulated mouse and
 * compare pictures while drawing, after lifting the pen, against a full capture and after saving.
 * Other tests open the brush list and tap in it, or try path and configuration mending on small
 * inputs of their own.
 */
#include "Engine/Base/Enums.h"
#include "Engine/Data/Files.h"
#include "Engine/Data/Resources.h"
#include "Engine/Data/TemporaryFolder.h"
#include "Engine/Graphics/Painting/Device.h"
#include "Engine/Testing/StageTests.h"
#include "Engine/UI/UiTypes.h"
#include "Game/DrawScripts/Brushes/BrushDropdownPanelView.h"
#include "Game/DrawScripts/Brushes/BrushHudService.h"
#include "Game/DrawScripts/Brushes/LineTypeSettingsService.h"
#include "Game/DrawScripts/DrawScriptsTypes.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Meshes/StampMaterialQualityResolver.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Records/JsonConvertor.h"
#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"
#include "Game/GuidedDrawing/Session/Step.h"
#include "Game/Infrastructure/Assets/AssetProvider.h"
#include "Game/Infrastructure/InfrastructureTypes.h"
#include "Game/Testing/DrawingFixture.h"

namespace quenrel {
namespace {

using enum LineDrawnType;

std::vector<LineDrawnType> AllTypes() {
    std::vector<LineDrawnType> types;
    // Values without a name are gaps in the enum and are skipped. A type numbered above 126 would
    // not be tested until this bound is raised.
    for (int value = 0; value <= 126; ++value) {
        if (const auto type = static_cast<LineDrawnType>(value); !EnumName(type).empty()) types.push_back(type);
    }
    return types;
}

class BrushesTest : public DrawingFixture {
protected:
    BrushesTest() : DrawingFixture(OpenOffscreen(480, 270)) {
        Resources::Open("Resources");
        // The members are built before this body runs, so loading has to wait until the resources
        // are open. The brush service needs no such call, as it loads on first use.
        lineTypes.Load();
    }
    AssetProvider assets{nullptr};
    // Declared after assets because it takes its address, as brushes does.
    LineTypeSettingsService lineTypes{&assets};
    BrushHudService brushes{&assets};
};

TEST_F(BrushesTest, EveryBrushHasAllItNeeds) {
    // Made before the loop so that it hears each lookup; the last loop then fails on any message
    // that is not plain information.
    const LogCapture log;
    for (const LineDrawnType type : AllTypes()) {
        EXPECT_EQ(ToString(type), EnumName(type));
        const auto settings = lineTypes.GetBase(type);
        ASSERT_TRUE(settings && settings->lineMaterial) << ToString(type);
        EXPECT_EQ(settings->meshMode == StrokeMeshMode::Stamp, LineDrawnTypeUtility::IsStamp(type)) << ToString(type);
        EXPECT_TRUE(brushes.LoadPreview(type)) << ToString(type);
        if (!LineDrawnTypeUtility::IsStamp(type)) continue;
        EXPECT_TRUE(settings->lineMaterial->GetTexture("_BaseMap")) << ToString(type);
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::Low);
        const auto low = StampMaterialQualityResolver::Resolve(settings->lineMaterial, type);
        // On a weak device each stamp type must get another material, with the highlighter as the
        // one exception.
        EXPECT_EQ(low != settings->lineMaterial, type != StampHighlighter) << ToString(type);
        // The forced level outlasts the loop round, so it is set back to high before the next
        // type.
        DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel::High);
    }
    for (const auto& line : log.Lines()) EXPECT_EQ(line.level, LogLevel::Info) << line.text;
}

// A stroke that jumped when the pen is lifted, or later when it has dried, would not feel like ink.
TEST_F(BrushesTest, AStrokeLooksTheSameWhileItIsDrawnAndForEver) {
    auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    drawer.Initialize(&router, &camera);
    // The greatest difference at any one pixel, in red or green. A single wrong pixel counts,
    // where an average would hide it.
    const auto difference = [](const Bitmap& a, const Bitmap& b) {
        int most = 0;
        for (size_t i = 0; i < a.pixels.size(); ++i) {
            most = std::max({most, std::abs(a.pixels[i].r - b.pixels[i].r), std::abs(a.pixels[i].g - b.pixels[i].g)});
        }
        return most;
    };
    Step();
    float y = 250;
    for (const BrushHudOptionSO* brush : brushes.GetStepDrawingOptions()) {
        drawer.ApplySettings(lineTypes.CreateRuntime(brush->LineType(), {0.9f, 0.3f, 0.1f, 1}, 0.3f, {}), 0);
        drawer.Activate();
        const Bitmap before = FrameLoop::ReadPicture();
        Step();
        // Activating a brush may prepare things but must not change one pixel, hence exactly 0.
        EXPECT_EQ(difference(before, FrameLoop::ReadPicture()), 0) << brush->Id() << " is seen while it warms up";
        // Runs from x 30 to 443, inside the 480 wide window, and swings 6 up and down around y.
        const auto path = [&](int i) { return Vec2{30 + 7.0f * i, y + 6 * std::sin(0.3f * i)}; };
        for (int i = 0; i < 60; ++i) Mouse(path(i), true);
        const Bitmap live = FrameLoop::ReadPicture();
        // Proves there is a stroke at all; without it the comparisons below would pass on an empty
        // picture.
        EXPECT_GT(difference(before, live), 50) << brush->Id() << " draws nothing";
        Graphics::PaintAll();
        // The pen stays down at the last point, so the picture built up in 60 small steps is held
        // against one after a full repaint.
        Mouse(path(59), true);
        EXPECT_LE(difference(live, FrameLoop::ReadPicture()), 6) << brush->Id() << " grows piece by piece";
        Mouse(path(59), false);
        EXPECT_LE(difference(live, FrameLoop::ReadPicture()), 6) << brush->Id() << " jumps when the pen is lifted";
        loop.StepFor(1);
        EXPECT_LE(difference(live, FrameLoop::ReadPicture()), 6) << brush->Id() << " changes as it dries";
        // The next brush gets its own strip: 250, 218, 186 and so on. Earlier strokes stay on the
        // screen.
        y -= 32;
    }
}

// The screen is only mended around the pen, with only the triangles near it. A capture draws everything.
TEST_F(BrushesTest, AStrokeThatCrossesItselfLeavesOnTheScreenWhatACaptureShows) {
    auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    drawer.Initialize(&router, &camera);
    std::shared_ptr<DrawnLine> drawn;
    // Keeps the finished line so that the loop can erase it.
    drawer.LineDrawn.Subscribe(this, [&](const auto& line) { drawn = line; });
    // As large as the window, so that the pixels pair up.
    RenderTarget capture(480, 270);
    const auto difference = [&] {
        const Bitmap shown = FrameLoop::ReadPicture();
        camera.Render(capture);
        return Difference(shown, capture.Read());
    };
    // The two sines run at different speeds, so the curve crosses itself while staying within x 90
    // to 390 and y 45 to 225.
    const auto path = [](int i) { return Vec2{240 + 150 * std::sin(0.09f * i), 135 + 90 * std::sin(0.153f * i)}; };
    int effect = 0;
    for (const LineDrawnType type : AllTypes()) {
        if (type == Pixel) continue;
        for (const float alpha : {1.0f, 0.5f}) {
            // Counts through the seven values across types: the first type gets 1 and 2, the
            // second 3 and 4, the third 5 and 6, the fourth 0 and 1. The effects are thus spread
            // without trying each one with each type.
            const auto animation = static_cast<LineAnimationType>(++effect % 7);
            SCOPED_TRACE(testing::Message() << ToString(type) << ", alpha " << alpha << ", effect " << effect % 7);
            camera.glow = type == NeonLine;
            camera.background = camera.glow ? kBlack : kWhite;
            // The stroke below moves the camera, so each round puts it back first.
            camera.GetNode().SetLocalPosition({0, 0, -10});
            drawer.ApplySettings(lineTypes.CreateRuntime(type, {0.9f, 0.3f, 0.1f, alpha}, 0.2f, animation), 0);
            drawer.Activate();
            for (int i = 0; i < 100; ++i) {
                // For five points the camera shifts under the pen, x going from 0.08 to 0.132.
                // Then the whole picture moves, and mending around the pen would not be enough.
                if (i >= 60 && i < 65) camera.GetNode().SetLocalPosition({0.013f * i - 0.7f, 0.1f, -10});
                Mouse(path(i), true);
            }
            EXPECT_LE(difference(), 3) << "as it grows";
            // The first call lifts the pen; the other five repeat the same place with the pen up.
            for (int i = 0; i < 6; ++i) Mouse(path(99), false);
            EXPECT_LE(difference(), 3) << "when it is finished";
            ASSERT_TRUE(drawn);
            // Emptied as well as erased: otherwise the assert above could pass next time on the
            // old line, and the old stroke would lie in the next picture.
            std::exchange(drawn, nullptr)->Erase();
        }
    }
}

// Saving thins the points out, so an edge may move by a hair.
TEST_F(BrushesTest, AStrokeLooksTheSameWhenItIsSavedAndDrawnAgain) {
    auto& drawer = Node::Create("Drawer").Add<LineMeshDrawer>();
    drawer.Initialize(&router, &camera);
    for (const BrushHudOptionSO* brush : brushes.GetStepDrawingOptions()) {
        const auto settings = lineTypes.CreateRuntime(brush->LineType(), kBlack, 0.3f, {});
        // Needs its namespace, because the fixture's own Step() hides the type's name here.
        quenrel::Step step{nullptr, 0};
        drawer.LineDrawn.Subscribe(this, [&](const auto& line) { step.Lines.push_back({line, settings, 0}); });
        drawer.ApplySettings(settings, 0);
        drawer.Activate();
        Stroke([](float t) { return Vec2{140 + 200 * t, 135 + 40 * std::sin(9 * t)}; });
        const Bitmap drawn = FrameLoop::ReadPicture();

        const Task<DrawingData> saving = DrawingSnapshotService().BuildSnapshotAsync({&step}, {});
        // The snapshot is built in a task, so the loop has to turn until it is done before Result
        // may be read.
        ASSERT_TRUE(loop.StepUntil([&] { return saving.IsDone(); }, 10));
        // Goes through the text and back, so that whatever the file format loses shows in the
        // picture too.
        const std::string file = JsonConvertor::SerializeEngineObject(saving.Result());
        const LineDataForSave saved = JsonConvertor::DeserializeEngineObject<DrawingData>(file).Lines.at(0);
        // The original must go before the replay is drawn, or the second picture would show both.
        step.Lines[0].DrawnLine->Erase();
        const auto line = ReplayLineFactory(&lineTypes, false)
                              .CreateEmpty(saved, ReplayRendererType::LineMeshRenderer, &drawer.GetNode());
        line->SetPositions(saved.Points);
        line->RebuildIfNeeded();
        Step();

        const Bitmap again = FrameLoop::ReadPicture();
        int ink = 0, moved = 0;
        for (size_t i = 0; i < drawn.pixels.size(); ++i) {
            // Darkness of black ink on white, read from the red channel alone.
            ink += 255 - drawn.pixels[i].r;
            moved += std::abs(drawn.pixels[i].r - again.pixels[i].r);
        }
        // Less than a twentieth of the ink may differ: with 200000 of ink, under 10000. A brush
        // that draws nothing fails too, since 0 is not less than 0.
        EXPECT_LT(moved, ink / 20) << brush->Id();
        line->SceneObject()->Destroy();
    }
}

TEST_F(BrushesTest, TheListShowsAndReportsBrushes) {
    // The types have to be known before the template that is made of them is checked and loaded.
    AddUiTypes();
    AddDrawScriptsTypes();
    AddInfrastructureTypes();
    for (const std::string& problem : Template::Check("UI/Parts/BrushList")) ADD_FAILURE() << problem;
    Node& hud = Node::Create("Hud");
    hud.Add<Canvas>();
    auto* list = Template::Load("UI/Parts/BrushList")->Instantiate<BrushDropdownPanelView>(&hud);
    std::string clicked;
    // No localization service is given, so the rows show their fallback names.
    list->Construct(&brushes, Contour, [&](const BrushHudOptionSO* brush) { clicked += brush->Id() + " "; }, nullptr);
    EXPECT_FALSE(list->GetNode().IsActive());
    list->Toggle();
    // Longer than the 0.14 seconds that the panel takes to open or close.
    loop.StepFor(0.3);
    const auto rows = list->GetNode().GetAllBelow<BrushDropdownItemView>();
    ASSERT_EQ(rows.size(), brushes.GetStepDrawingOptions().size());
    EXPECT_EQ(rows[0]->GetNode().FindBelow("Background")->Get<Graphic>()->GetColor(), rows[0]->_selectedBackgroundColor)
        << "Contour is the classic brush";
    rows[3]->GetNode().GetBelow<Button>()->Clicked.Raise();
    // The space after each id would show a second report of the same tap.
    EXPECT_EQ(clicked, "crayon ");
    list->Close();
    loop.StepFor(0.3);
    // The node goes off only when the closing tween completes, which is why the loop runs on
    // before this.
    EXPECT_FALSE(list->GetNode().IsActive());

    for (const BrushHudOptionSO* brush : brushes.GetStepDrawingOptions()) {
        // The list is closed here, so this only stores the type; Open then makes the rows and
        // scrolls to the selected one.
        list->SetSelected(brush->LineType());
        list->Open();
        loop.Step();
        const Node& row = *list->GetNode().FindBelow("Brush_" + brush->Id());
        const Rect sight = list->GetNode().GetBelow<ScrollView>()->Viewport()->WorldRect();
        // The middle of the row has to be in sight, so a row cut off at the edge by less than half
        // still passes.
        EXPECT_TRUE(sight.Contains(Rectangle::Of(row)->WorldRect().Center())) << brush->Id();
        list->CloseInstant();
    }
}

TEST(BrushHudService, FindsPicturesHoweverTheyAreNamed) {
    // Covers a project path, backslashes, a leading and a trailing slash, and a full path with
    // spaces around it. The last loses everything up to and including "/Resources/", then its
    // extension.
    for (const char* path : {"Assets/Resources/Brushes/Soft.png", "Brushes\\Soft", "/resources/Brushes/Soft/",
                             " D:\\Game\\Resources\\Brushes\\Soft.png "}) {
        EXPECT_EQ(BrushHudService::NormalizePreviewPath(path), "Brushes/Soft") << path;
    }
    EXPECT_EQ(BrushHudService::NormalizePreviewPath(" "), "");
}

TEST(LineTypeSettingsService, MendsWhatTheConfigurationLeavesOut) {
    const TemporaryFolder folder;
    // The folder is still empty: the first lookup must fail because nothing was loaded.
    Resources::Open(folder);
    AssetProvider assets(nullptr);
    LineTypeSettingsService service(&assets);
    const LogCapture log;
    EXPECT_EQ(service.GetBase(Fill), nullptr);
    EXPECT_EQ(log.Count("Data not loaded. Call Load() first."), 1);

    // The second entry replaces the first and holds values out of range, with one layer more than
    // is kept.
    Files::WriteAtomically(Path(folder) / "Configs/LineTypeSettingsConfig.json", R"({"items": [
        {"lineType": "StampSoft", "lineWidth": 1},
        {"lineType": "StampSoft", "meshMode": "Stamp", "lineWidth": 2,
         "stampSettings": {"spacingWidthMul": 0, "alphaMin": 0, "alphaMax": 3, "randomSeed": 0},
         "stampLayers": [{"alphaMul": 5}, {"alphaMul": -1}, {}]}]})");
    // Opened again so that the file just written is found.
    Resources::Open(folder);
    service.Load();
    EXPECT_EQ(log.Count("Duplicate settings for 'StampSoft'. Last value wins."), 1);
    const auto soft = service.CreateRuntime(StampSoft, kWhite, 0.5f, LineAnimationType::Flicker);
    EXPECT_EQ(soft->meshMode, StrokeMeshMode::Stamp);
    // The width asked for wins over the 2 in the file.
    EXPECT_FLOAT_EQ(soft->lineWidth, 0.5f);
    // A spacing of 0 and an alphaMin of 0 fall back to the struct's defaults, while an alphaMax of
    // 3 is cut to 1.
    EXPECT_FLOAT_EQ(soft->stampSettings.spacingWidthMul, 0.28f);
    EXPECT_FLOAT_EQ(soft->stampSettings.alphaMin, 0.45f);
    EXPECT_FLOAT_EQ(soft->stampSettings.alphaMax, 1);
    // Of three layers two remain. An alphaMul of 5 is cut to 2, and -1 is replaced by 1.
    ASSERT_EQ(soft->stampLayers.size(), 2u);
    EXPECT_FLOAT_EQ(soft->stampLayers[0].alphaMul, 2);
    EXPECT_FLOAT_EQ(soft->stampLayers[1].alphaMul, 1);

    // A type the file does not mention still gets usable settings: a ribbon in the colour asked
    // for, and one message in the log.
    const auto unknown = service.CreateRuntime(StampSpray, kBlack, 0.2f, LineAnimationType::None);
    EXPECT_EQ(log.Count("Settings for 'StampSpray' not found."), 1);
    EXPECT_EQ(unknown->meshMode, StrokeMeshMode::Ribbon);
    EXPECT_EQ(unknown->lineColor, kBlack);
}

}  // namespace
}  // namespace quenrel

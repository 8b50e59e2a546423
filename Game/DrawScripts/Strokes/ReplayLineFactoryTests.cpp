/*
 * Checks which strokes become lines, of which kind, and how they look and move afterwards. Most
 * cases start from the fixture's small valid stroke, change one thing and send it through
 * CreateEmpty with a fake settings service that can withhold materials or supply stamp layers.
 * Mesh lines need RebuildIfNeeded before their bounds can be measured, so the tests set points,
 * rebuild and only then look.
 */
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"

#include <gmock/gmock.h>

#include "Engine/Platform/FrameLoop.h"
#include "Game/DrawScripts/Effects/MeshFlickerAnimator.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/LineRendererFactory.h"
#include "Game/Testing/FakeLineTypes.h"

namespace quenrel {
namespace {

// Saved gives a stroke that passes IsPlausible: three points, two legs of length 1 and a width of
// 0.14. Its default layer is none of the names with a fallback material of their own.
class ReplayLines : public testing::Test {
protected:
    FrameLoop loop;
    FakeLineTypes lineTypes;
    static LineDataForSave Saved(LineDrawnType type, const std::string& layer = "Layer07") {
        LineDataForSave saved;
        saved.LineType = type;
        saved.SortingLayerName = layer;
        saved.LineWidth = 0.14f;
        saved.LineColor = kBlack;
        saved.Points = {{0, 0}, {1, 0}, {1, 1}};
        return saved;
    }
};

TEST_F(ReplayLines, AreOfTheKindThatTheirBrushNeeds) {
    using enum ReplayRendererType;
    // The Contour rows follow the request. The StampCrayon rows go against it, once because stamps
    // need a mesh and once because ribbons are forced.
    const struct {
        LineDrawnType type;
        ReplayRendererType wanted;
        bool forceRibbons, isMesh;
    } cases[] = {
        {LineDrawnType::Contour, LineMeshRenderer, false, true},
        {LineDrawnType::Contour, LineRenderer, false, false},
        {LineDrawnType::StampCrayon, LineRenderer, false, true},
        {LineDrawnType::StampCrayon, LineMeshRenderer, true, false},
    };
    for (const auto& [type, wanted, forceRibbons, isMesh] : cases) {
        const auto line = ReplayLineFactory(&lineTypes, forceRibbons).CreateEmpty(Saved(type), wanted, nullptr);
        EXPECT_EQ(line->TryGetLineMeshRenderer() != nullptr, isMesh);
        EXPECT_EQ(line->TryGetLineRenderer() != nullptr, !isMesh);
    }
}

TEST_F(ReplayLines, ComeOnlyFromStrokesThatMakeSense) {
    const ReplayLineFactory factory(&lineTypes, false);
    // Applies one change to a valid stroke, so a refusal can be put down to that change.
    const auto accepts = [&](const auto& change) {
        LineDataForSave saved = Saved(LineDrawnType::Fill);
        change(saved);
        return factory.CreateEmpty(saved, ReplayRendererType::LineMeshRenderer, nullptr) != nullptr;
    };
    EXPECT_TRUE(accepts([](LineDataForSave&) {}));
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.Kind = SavedLineKind::Tile; }));  // painted into a tile map
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.Points[1].y = std::nanf(""); }));
    // Just past the reach of 1000; the sign doesn't matter because absolute values are compared.
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.Points[1].y = -1001; }));
    // The added points all lie at one place, so length and ink stay small and the limit of 50000
    // points is what refuses it.
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.Points.resize(1000000); }));
    // Each place is within reach and 1003 points are allowed, but 999 jumps of 1998 add up to
    // almost two million, far over the length limit of 10000.
    EXPECT_FALSE(accepts([](LineDataForSave& s) {
        for (int i = 0; i < 1000; ++i) s.Points.emplace_back(i % 2 ? 999.0f : -999.0f, 0);
    }));
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.LineWidth = std::numeric_limits<float>::infinity(); }));
    // The way is about 3.4, so the ink is (3.4 + 5000 * 3) * 3, about 45000 and below the limit of
    // 100000.
    EXPECT_TRUE(accepts([](LineDataForSave& s) { s.Points.resize(5000), s.LineWidth = 3; }));
    // The width alone would be allowed, but 5000 points of width 500 come to more than a billion
    // square units.
    EXPECT_FALSE(accepts([](LineDataForSave& s) { s.Points.resize(5000), s.LineWidth = 500; }));
}

TEST_F(ReplayLines, OfOldDrawingsTakeTheirTypeFromTheLayer) {
    const auto type = [](int stored, const char* layer) {
        return ReplayLineFactory::ResolveSavedLineType(Saved(static_cast<LineDrawnType>(stored), layer));
    };
    EXPECT_EQ(type(6, "NeonLine"), LineDrawnType::NeonLine);
    // A negative number belongs to no family, so the layer decides, and this one resolves to Fill.
    EXPECT_EQ(type(-3, "Layer07"), LineDrawnType::Fill);
    // The stored type is a known one, so the layer's name isn't asked although it says something
    // else.
    EXPECT_EQ(type(4, "Contour"), LineDrawnType::Pixel);
    // A layer of blanks counts as missing and is named after the type.
    EXPECT_EQ(ReplayLineFactory::NormalizeSortingLayer(Saved(LineDrawnType::Contour, " ")), "Contour");
}

TEST_F(ReplayLines, AreStillDrawnWhenNobodyKnowsTheirBrush) {
    const LogCapture log;
    // Leaves the brush with nothing to draw with, which sends CreateMesh into its ribbon fallback.
    lineTypes.hasMaterial = false;
    const auto line = ReplayLineFactory(&lineTypes, false)
                          .CreateEmpty(Saved(LineDrawnType::Sketch), ReplayRendererType::LineMeshRenderer, nullptr);
    EXPECT_EQ(log.Count("[ReplayLineFactory] Runtime brush material invalid. SavedType=Sketch"), 1);
    line->SetPositions(Saved(LineDrawnType::Sketch).Points);
    line->RebuildIfNeeded();
    // Bounds that aren't empty show that the fallback produced triangles.
    EXPECT_FALSE(line->GetPrimaryRendererOrNull()->WorldBounds().IsEmpty());
    // The saved width of 0.14 is turned back into the brush width.
    EXPECT_FLOAT_EQ(line->TryGetLineMeshRenderer()->StartWidth(), 0.1f);
}

TEST_F(ReplayLines, AreRibbonsWhenNothingOfTheirLayeredBrushCanBeSeen) {
    // The copy is made before the changes below, so the layer that is off keeps its default
    // material.
    BrushStampLayerSettings on = BrushStampLayerSettings::WatercolorBaseDefault, off = on;
    off.enabled = false;
    on.enabled = true;
    on.material.clear();  // drawn with the stroke's own
    const auto isStamp = [&](bool hasMaterial, std::vector<BrushStampLayerSettings> layers) {
        lineTypes.hasMaterial = hasMaterial;
        lineTypes.layers = std::move(layers);
        return ReplayLineFactory(&lineTypes, false)
            .CreateEmpty(Saved(LineDrawnType::StampWatercolor), ReplayRendererType::LineMeshRenderer, nullptr)
            ->TryGetLineMeshRenderer()
            ->IsStampMode();
    };
    // One visible layer is enough, and the one that is off isn't examined.
    EXPECT_TRUE(isStamp(true, {off, on}));
    // The stroke has a material, but with no layer enabled it isn't used for stamps.
    EXPECT_FALSE(isStamp(true, {off, off}));
    // The enabled layer names no material and the stroke has none to lend it, so the brush is
    // refused.
    EXPECT_FALSE(isStamp(false, {off, on}));
}

TEST_F(ReplayLines, TakeOverTheLookOfAnotherStroke) {
    LineDataForSave other = Saved(LineDrawnType::Fill, "Layer03");
    other.LineColor = {0, 1, 0};
    other.SortingOrder = 205;
    // Both kinds have to honor ApplyFromSave in the same way, since callers see only the
    // interface.
    for (const auto type : {ReplayRendererType::LineRenderer, ReplayRendererType::LineMeshRenderer}) {
        const auto line =
            ReplayLineFactory(&lineTypes, false).CreateEmpty(Saved(LineDrawnType::Contour), type, nullptr);
        line->ApplyFromSave(other);
        EXPECT_EQ(line->GetPrimaryRendererOrNull()->SortingLayer(), "Layer03");
        EXPECT_EQ(line->GetPrimaryRendererOrNull()->SortingOrder(), 205);
        const LineRenderer* plain = line->TryGetLineRenderer();
        EXPECT_EQ(plain ? plain->StartColor() : line->TryGetLineMeshRenderer()->StartColor(), other.LineColor);
    }
}

TEST_F(ReplayLines, CanBePlainOnes) {
    // The stamp type has no effect here: LineRendererFactory reads the layer's name and never the
    // type.
    const LineDataForSave contour = Saved(LineDrawnType::StampCrayon, "Contour");
    Node& moved = Node::Create("Display");
    moved.SetPosition({5, 5});
    const LineRenderer& line = LineRendererFactory::CreateEmptyLineRenderer(contour, &moved);
    EXPECT_EQ(line.GetNode().Parent(), &moved);
    // The position is relative to the parent, so it stays zero although the parent stands at (5,
    // 5).
    EXPECT_EQ(line.GetNode().Position(), Vec3());
    EXPECT_EQ(line.PositionCount(), 0);
    // Plain lines take the saved width as it is, while mesh lines convert it to a brush width
    // first.
    EXPECT_FLOAT_EQ(line.StartWidth(), contour.LineWidth);
    EXPECT_EQ(line.SortingLayer(), "Contour");
    EXPECT_EQ(LineRendererFactory::CreateLineRendererFromSave(contour).Positions(), contour.Points);
    const LineRenderer& neon = LineRendererFactory::CreateEmptyLineRenderer(Saved({}, "NeonLine"), nullptr);
    EXPECT_EQ(neon.GetNode().RenderLayer(), kNeonLayer);
    // Unlike ReplayLineFactory, this factory doesn't restore the saved layer after the fallback
    // material.
    EXPECT_EQ(LineRendererFactory::CreateEmptyLineRenderer(Saved({}, "Layer07"), nullptr).SortingLayer(), "Default");
}

TEST_F(ReplayLines, BuildTheirTrianglesOnlyWhenAsked) {
    for (const LineDrawnType type : {LineDrawnType::Fill, LineDrawnType::StampPencil}) {
        const auto line = ReplayLineFactory(&lineTypes, false)
                              .CreateEmpty(Saved(type), ReplayRendererType::LineMeshRenderer, nullptr);
        const auto isSeen = [&] { return !line->GetPrimaryRendererOrNull()->WorldBounds().IsEmpty(); };
        line->BeginBatch();
        line->BeginBatch();  // one is enough
        line->SetPositions(Saved(type).Points);
        // Setting points alone builds nothing, because CreateMesh turned automatic rebuilding off.
        EXPECT_FALSE(isSeen());
        // Builds even though the batch is still open.
        line->RebuildIfNeeded();
        EXPECT_TRUE(isSeen());
        line->EndBatch();
        EXPECT_TRUE(isSeen());
        line->SceneObject()->Destroy();
        // The adapter outlives its node and has to notice the loss at once, so that the late calls
        // below are harmless.
        EXPECT_FALSE(line->IsValid());
        line->SetPosition(0, {});  // nothing happens
        line->EndBatch();
    }
}

TEST_F(ReplayLines, MoveWithTheirStepWhenThePictureComesAlive) {
    for (const auto type : {ReplayRendererType::LineMeshRenderer, ReplayRendererType::LineRenderer}) {
        Node& step = Node::Create("Step");
        const auto line = ReplayLineFactory(&lineTypes, false).CreateEmpty(Saved(LineDrawnType::Fill), type, &step);
        line->SetPositions(Saved(LineDrawnType::Fill).Points);
        // Needed for the mesh line; the plain one ignores it.
        line->RebuildIfNeeded();
        const Vec3 before = line->GetPrimaryRendererOrNull()->WorldBounds().Center();
        step.SetPosition({5, 0});
        // Only the parent was moved. For the plain line this depends on world space being switched
        // off when it is created.
        EXPECT_FLOAT_EQ(line->GetPrimaryRendererOrNull()->WorldBounds().Center().x, before.x + 5);
    }
}

TEST_F(ReplayLines, MoveAsTheStrokeDid) {
    const auto line = ReplayLineFactory(&lineTypes, false)
                          .CreateEmpty(Saved(LineDrawnType::Fill), ReplayRendererType::LineMeshRenderer, nullptr);
    line->SetPositions(Saved(LineDrawnType::Fill).Points);
    line->RebuildIfNeeded();
    // Attaching twice must leave a single animator on the line, not stack a second one.
    for (int i = 0; i < 2; ++i) ReplayLineAnimationBinder::Attach(LineAnimationType::Flicker, *line);
    EXPECT_EQ(line->SceneObject()->GetAllBelow<MeshFlickerAnimator>().size(), 1u);
}

}  // namespace
}  // namespace quenrel

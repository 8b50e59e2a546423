/*
 * Runs step hosts of both modes in a frame loop and looks at the renderers that can be seen below
 * them. The fixture builds a node with curves from SVG paths and puts a host on it; the tests then
 * render, let time pass and compare what is shown. They cover the fade, the seams between shapes,
 * prepared and delayed hints, and hiding before a hint is ready.
 */
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

#include <gmock/gmock.h>

#include "Engine/Data/Resources.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Platform/FrameLoop.h"
#include "Game/GuidedDrawing/Hints/MeshSplineStepModeDriver.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Templates/SvgPath.h"

namespace quenrel {
namespace {

class Hints : public testing::Test {
protected:
    Hints() { Resources::Open("Resources"); }
    FrameLoop loop;
    SplineStepHost& Host(UnifiedSplineHintMode mode, std::initializer_list<const char*> paths, Node* parent = nullptr) {
        Node& node = Node::Create("Step", parent);
        auto& container = node.Add<SplineContainer>();
        for (const char* path : paths) container.splines.push_back(SplineFromSvgPath(path));
        auto& host = node.Add<SplineStepHost>();
        // Set before the first call that needs a driver, so that none of the other kind is made.
        host.mode = mode;
        return host;
    }
    // Hidden nodes are left out, so an empty list means that no hint can be seen, even though its
    // renderers are kept.
    std::vector<Renderer*> Shown(const SplineStepHost& host) { return host.GetNode().GetAllBelow<Renderer>(false); }
};

// Becomes a square with sides of 1: 100 units of the path are one in the scene, and x = 1000 lies
// at 0.
constexpr const char* kSquare = "M1000 500 L1100 500 L1100 400 L1000 400 Z";
constexpr const char* kOpen = "M1000 500 L1100 500 L1100 400";

TEST_F(Hints, FillClosedShapesAndEndInTheSameBlueWhateverTheStepsColour) {
    SplineStepHost& host = Host(UnifiedSplineHintMode::Mesh, {kSquare, kOpen, "M0 0 C0 90 90 90 90 0 Z"});
    host.settings.color = {1, 0, 0};
    int changes = 0;
    host.GetReferenceSource()->ReferenceChanged.Subscribe(this, [&] { ++changes; });
    host.Render(300);
    // Time for the shapes to be worked out in the background, yet early in the first fade.
    loop.StepFor(0.05);
    ASSERT_EQ(Shown(host).size(), 4u);  // of two shapes the area and the edge
    EXPECT_EQ(changes, 1);
    const Renderer& area = *Shown(host)[0];
    const Renderer& edge = *Shown(host)[1];
    EXPECT_EQ(area.SortingOrder(), 300);
    EXPECT_EQ(edge.SortingLayer(), "Ants");
    // Now about 0.8 seconds in, just after the first fade of 0.75, so the area is still nearly the
    // full red of the step.
    loop.StepFor(0.75);
    EXPECT_GT(area.Properties().GetColor("_Color")->r, 0.9f);  // first it says which colour it gets
    // At 1.6 seconds both fades are over, and what is left is the waiting colour with a red of
    // 0.235 and an alpha of 0.18.
    loop.StepFor(0.8);
    EXPECT_LT(area.Properties().GetColor("_Color")->r, 0.3f);
    EXPECT_LT(area.Properties().GetColor("_Color")->a, 0.2f);
    host.Hide();
    EXPECT_TRUE(Shown(host).empty());
}

TEST_F(Hints, HaveNoEdgeWhereTwoShapesOfAStepMeet) {
    // Two squares side by side, one drawn each way round; their seam is at x = 1.
    SplineStepHost& host = Host(UnifiedSplineHintMode::Mesh, {kSquare, "M1100 500 L1100 400 L1200 400 L1200 500 Z"});
    // Waits for the triangles itself, so the loop needn't run. The meshes come as area and edge in
    // turn, which puts the edges at 1 and 3.
    const ReferenceMeshes meshes = dynamic_cast<IMeshReferenceSource&>(*host.GetReferenceSource()).GetReferenceMeshes();
    // Looks only at vertices that a triangle uses. The distance is a little more than the edge's
    // thickness of 0.08.
    const auto hasEdgeAt = [](const HintMesh& edge, Vec3 place) {
        return std::ranges::any_of(edge.indices,
                                   [&](uint32_t i) { return Distance(edge.vertices[i].position, place) < 0.1f; });
    };
    ASSERT_EQ(meshes.size(), 4u);
    EXPECT_TRUE(hasEdgeAt(*meshes[1], {0, 0.5f}));
    EXPECT_FALSE(hasEdgeAt(*meshes[1], {1, 0.5f}));
    EXPECT_FALSE(hasEdgeAt(*meshes[3], {1, 0.5f}));
    EXPECT_TRUE(hasEdgeAt(*meshes[3], {2, 0.5f}));
}

TEST_F(Hints, AppearInTheSameCallOncePrepared) {
    SplineStepHost& host = Host(UnifiedSplineHintMode::Mesh, {kSquare});
    host.Prewarm();
    // Nothing may appear from Prewarm alone, though the renderers exist by now.
    loop.Step();
    EXPECT_TRUE(Shown(host).empty());
    host.Render(0);
    EXPECT_EQ(Shown(host).size(), 2u);
    // Were the first hint not hidden before, there would be 4 renderers.
    host.Render(100);  // in place of the first
    EXPECT_EQ(Shown(host).size(), 2u);
}

TEST_F(Hints, CanBeShownInOneCallWithoutAnyEffect) {
    SplineStepHost& host = Host(UnifiedSplineHintMode::Mesh, {kSquare, kOpen, kSquare});
    host.settings.color = {1, 0, 0, 0.5f};
    // A driver of the test's own, because the host has no call that leads to RenderFullFast.
    MeshSplineStepModeDriver driver(host);
    EXPECT_TRUE(driver.RenderFullFast(300));
    // Two squares give two areas; the open curve gives none, and no edges are made.
    ASSERT_EQ(Shown(host).size(), 2u);
    EXPECT_EQ(Shown(host)[1]->SortingOrder(), 300);
    // Long enough for a fade to show. The colour has to stay as it was, with the alpha of 0.5 left
    // out.
    loop.StepFor(1);
    EXPECT_EQ(Shown(host)[1]->Properties().GetColor("_Color"), (Color{1, 0, 0}));
    host.GetNode().Get<SplineContainer>()->splines.clear();
    EXPECT_FALSE(driver.RenderFullFast(300));
}

TEST_F(Hints, WaitUntilTheirHostCanBeSeen) {
    Node& drawing = Node::Create("Drawing");
    for (const auto mode : {UnifiedSplineHintMode::Line, UnifiedSplineHintMode::Mesh}) {
        // Off before the host is made, so both calls to Render are only noted and the second
        // replaces the first.
        drawing.SetActive(false);
        SplineStepHost& host = Host(mode, {kSquare}, &drawing);
        host.Render(100);
        host.Render(200);
        drawing.SetActive(true);
        loop.StepFor(0.1);
        ASSERT_FALSE(Shown(host).empty());
        EXPECT_EQ(Shown(host)[0]->SortingOrder(), 200);
    }
}

TEST_F(Hints, LeaveNothingBehindWhenHiddenBeforeTheyAreReady) {
    SplineStepHost& host = Host(UnifiedSplineHintMode::Mesh, {kSquare});
    host.Render(0);
    host.Hide();
    // Gives the shapes time to become ready after Hide; a routine still waiting for them would
    // show them now.
    loop.StepFor(0.1);
    EXPECT_TRUE(Shown(host).empty());
    // The next call finds another mode and swaps the driver.
    host.mode = UnifiedSplineHintMode::Line;
    host.Render(0);
    EXPECT_EQ(host.ReferenceKind(), HintReferenceKind::Line);
    // The line has only begun to draw itself, so the host goes while a routine is under way, and
    // one more frame has to pass without harm.
    host.GetNode().Destroy();
    loop.Step();
}

}  // namespace
}  // namespace quenrel

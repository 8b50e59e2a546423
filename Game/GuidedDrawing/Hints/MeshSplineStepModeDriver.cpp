/*
 * Turns the closed curves of a step into triangles and shows them as areas with a dashed edge.
 * PrepareShapes copies the curves and starts the work on them in the background; Render shows the
 * results from a routine as they become ready, while RenderFullFast and GetReferenceMeshes wait
 * for them. The renderers form a pool: Show takes the next one and Hide switches them off and
 * starts the count again, so a new hint begins with Hide.
 */
#include "Game/GuidedDrawing/Hints/MeshSplineStepModeDriver.h"

#include <ranges>

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"
#include "Engine/Tween/Tween.h"
#include "Game/GuidedDrawing/Hints/HintRenderResourcesProvider.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Hints/SplineStepHost.h"

namespace quenrel {

namespace {

constexpr float kToMainDuration = 0.75f, kToContrastDuration = 0.75f;
constexpr Color kContrastColor{0.235f, 0.549f, 0.941f, 0.18f};  // what lies below it can still be seen
constexpr float kOutlineThickness = 0.08f;
constexpr float kDashSpeed = 0.3f, kDashInterval = 0.05f;  // often enough for such small steps

// The edge can still be seen when the colour covers it, but it doesn't run over the lines of the drawing, which begin
// with Layer19.
const char* EdgeLayer(HintRenderLayer step) {
    // Layer05 gets its edge on Layer18, but a step on Layer18 itself or above gets it on Ants.
    const bool isBelowLines = step >= HintRenderLayer::Layer01 && step < HintRenderLayer::Layer18;
    return isBelowLines ? "Layer18" : "Ants";
}

bool IsShape(const Spline& spline) { return spline.IsClosed() && !spline.Knots().empty(); }

void SetColor(MeshRenderer& renderer, Color color) {
    // Starts from the properties that are there, so that setting the colour doesn't drop the
    // others.
    PropertyBlock properties = renderer.Properties();
    properties.SetColor("_Color", color);
    renderer.SetProperties(std::move(properties));
}

// First the colour that the area is to get, then one in which it waits.
void FadeIn(MeshRenderer& renderer, Color main) {
    const auto fade = [area = Ref<MeshRenderer>(renderer)](float seconds, Color from, Color to) {
        return Animate(seconds, [=](float share) { SetColor(*area, Lerp(from, to, share)); }, 0, 1);
    };
    // A renderer from the pool may still have the last colour of an earlier hint. The alpha of the
    // given colour plays no part, as it is replaced in each step here.
    SetColor(renderer, main.WithAlpha(0));
    MakeSequence()
        .Append(fade(kToMainDuration, main.WithAlpha(0), main.WithAlpha(1)))
        .Append(fade(kToContrastDuration, main.WithAlpha(1), kContrastColor))
        .BoundTo(renderer.GetNode());
}

}  // namespace

int MeshSplineStepModeDriver::ReferenceId() const { return _host.referenceId; }
Mat4 MeshSplineStepModeDriver::LocalToWorldMatrix() const { return _host.GetNode().ToWorld(); }

bool MeshSplineStepModeDriver::IsReferenceReady() const {
    // For an empty list all_of is true, which would call a step ready before its shapes were even
    // begun.
    return !_shapes.empty() &&
           std::all_of(_shapes.begin(), _shapes.end(), [](const Shape& shape) { return shape->IsReady(); });
}

ReferenceMeshes MeshSplineStepModeDriver::GetReferenceMeshes() {
    PrepareShapes();
    ReferenceMeshes meshes;
    for (const Shape& shape : _shapes) {
        const HintShape& triangles = shape->Get();
        // A curve without an area adds neither mesh, so the list stays in pairs of area and edge.
        if (!triangles.fill) continue;
        meshes.push_back(triangles.fill);
        meshes.push_back(triangles.outline);
    }
    return meshes;
}

bool MeshSplineStepModeDriver::HasSplines() const {
    const SplineContainer* container = _host.GetReferenceSplines();
    if (container && !container->splines.empty()) return true;
    LogError("The step '" + _host.GetNode().Name() + "' has no splines to show.");
    return false;
}

void MeshSplineStepModeDriver::PrepareShapes() {
    const SplineContainer* container = _host.GetReferenceSplines();
    auto closed = (container ? std::span(container->splines) : std::span<const Spline>()) | std::views::filter(IsShape);
    // Compares the curves knot by knot with the copy. When they are the same, the shapes and any
    // work still going on are kept, so calling this often costs little.
    if (_curves && std::ranges::equal(*_curves, closed, std::ranges::equal, &Spline::Knots, &Spline::Knots)) return;

    // A new list instead of a change to the old one, which background work may still be reading.
    // One changed curve means new shapes for all, because the edge of each depends on the others.
    _curves = std::make_shared<const std::vector<Spline>>(closed.begin(), closed.end());
    _shapes.clear();
    for (size_t i = 0; i < _curves->size(); ++i) {
        // The task shares ownership of the list, so the curves outlive a later call that replaces
        // them here.
        _shapes.push_back(Prepared<HintShape>::Begin(
            [curves = _curves, i] { return HintShape::Of((*curves)[i], kOutlineThickness, *curves); }));
    }
}

void MeshSplineStepModeDriver::Prewarm() {
    PrepareShapes();
    // Two for each shape, its area and its edge. They are made hidden, and the triangles aren't
    // waited for.
    for (size_t i = 0; i < 2 * _shapes.size(); ++i) GetOrCreateRenderer(i);
    HintRenderResourcesProvider::GetMeshMaterial();
    HintRenderResourcesProvider::GetMarchingAntsMaterial();
}

void MeshSplineStepModeDriver::Render(int sortingOrder) {
    if (!HasSplines()) return;
    // Has to come before PrepareShapes: a running ShowShapes goes through the list of shapes,
    // which may be cleared there.
    Hide();
    PrepareShapes();
    _host.StartRoutine(ShowShapes(sortingOrder));
}

bool MeshSplineStepModeDriver::RenderFullFast(int sortingOrder) {
    if (!HasSplines()) return false;
    Hide();
    PrepareShapes();
    for (const Shape& shape : _shapes) {
        // Waits for the triangles where they aren't ready, so no routine is needed and the areas
        // are there on return.
        const HintShape& triangles = shape->Get();
        if (triangles.fill) SetColor(ShowFill(triangles, sortingOrder), _host.settings.color.WithAlpha(1));
    }
    return true;
}

Routine MeshSplineStepModeDriver::ShowShapes(int sortingOrder) {
    // Shapes appear in the order of their curves, and one that is ready waits for those before it.
    // When they are all ready nothing waits, and they appear within the call to Render.
    for (size_t i = 0; i < _shapes.size(); ++i) {
        while (!_shapes[i]->IsReady()) co_await NextFrame{};
        const HintShape& shape = _shapes[i]->Get();
        if (!shape.fill) continue;

        FadeIn(ShowFill(shape, sortingOrder), _host.settings.color);
        MeshRenderer& outline = Show(*shape.outline, HintRenderResourcesProvider::GetMarchingAntsMaterial());
        outline.SetSortingLayer(EdgeLayer(_host.settings.RenderLayer()));
        // One above the area, for when both are on the same layer.
        outline.SetSortingOrder(sortingOrder + 1);
    }
    // Once for the whole step, after its last shape.
    ReferenceChanged.Raise();

    const std::shared_ptr<Material> dashes = HintRenderResourcesProvider::GetMarchingAntsMaterial();
    // Has no end of its own: it runs until Hide stops the host's routines. Each round adds 0.3 *
    // 0.05 = 0.015. While the host is calm the phase is kept, so the dashes go on from where they
    // stood.
    for (float phase = 0; dashes; co_await Seconds{kDashInterval}) {
        if (!_host.isCalm) dashes->SetFloat("_Phase", phase += kDashSpeed * kDashInterval);
    }
}

MeshRenderer& MeshSplineStepModeDriver::ShowFill(const HintShape& shape, int sortingOrder) {
    MeshRenderer& fill = Show(*shape.fill, HintRenderResourcesProvider::GetMeshMaterial());
    fill.SetSortingLayer(_host.settings.SortingLayerName());
    fill.SetSortingOrder(sortingOrder);
    return fill;
}

MeshRenderer& MeshSplineStepModeDriver::Show(const HintMesh& mesh, const std::shared_ptr<Material>& material) {
    MeshRenderer& renderer = GetOrCreateRenderer(_shown++);
    renderer.mesh->SetVertices(mesh.vertices);
    renderer.mesh->SetIndices(mesh.indices);
    renderer.SetMaterial(material);
    renderer.GetNode().SetActive(true);
    return renderer;
}

MeshRenderer& MeshSplineStepModeDriver::GetOrCreateRenderer(size_t index) {
    if (index >= _renderers.size()) _renderers.resize(index + 1);
    Ref<MeshRenderer>& renderer = _renderers[index];
    if (!renderer) {
        Node& node = Node::Create("HintShape", &_host.GetNode());
        // Prewarm makes renderers that have no mesh to show yet; Show switches them on once they
        // are filled.
        node.SetActive(false);
        renderer = node.Add<MeshRenderer>();
    }
    return *renderer;
}

void MeshSplineStepModeDriver::Hide() {
    _host.StopAllRoutines();
    for (const Ref<MeshRenderer>& renderer : _renderers) {
        if (renderer) renderer->GetNode().SetActive(false);
    }
    // The next Show begins with the first renderer again, and the pool doesn't grow with each
    // hint.
    _shown = 0;
}

}  // namespace quenrel

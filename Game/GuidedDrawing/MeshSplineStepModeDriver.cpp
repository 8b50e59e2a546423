/*
 * Shows the closed curves of a step as areas that fade in, with dashes running along their edges,
 * and hands out the same triangles for comparison. PrepareShapes keeps one entry for each closed
 * curve, with the knots it was made from, and starts background work only where these have
 * changed. Render hides the old hint, brings the entries up to date and starts a routine that
 * shows each shape when it is ready. The renderers are kept and given out in order, counted from
 * zero again after Hide.
 */
#include "Game/GuidedDrawing/MeshSplineStepModeDriver.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"
#include "Engine/Tween/Tween.h"
#include "Game/GuidedDrawing/HintRenderResources.h"
#include "Game/GuidedDrawing/SplineContainer.h"
#include "Game/GuidedDrawing/SplineStepHost.h"

namespace quenrel {

namespace {

// One follows the other, so the area has its waiting colour after 1.5 seconds.
constexpr float kToMainDuration = 0.75f, kToContrastDuration = 0.75f;
constexpr Color kContrastColor{0.235f, 0.549f, 0.941f, 0.18f};  // what lies below it can still be seen
constexpr float kOutlineThickness = 0.08f;
constexpr float kDashSpeed = 0.3f, kDashInterval = 0.05f;  // often enough for such small steps

// The edge can still be seen when the colour covers it, but it doesn't run over the lines of the drawing, which begin
// with Layer19.
const char* EdgeLayer(HintRenderLayer step) {
    // Layer17 is the last whose edge goes on Layer18; from Layer18 on it goes on Ants.
    const bool isBelowLines = step >= HintRenderLayer::Layer01 && step < HintRenderLayer::Layer18;
    return isBelowLines ? "Layer18" : "Ants";
}

void SetColor(MeshRenderer& renderer, Color color) {
    // Works on a copy of all the properties, as SetProperties is given the whole block and not
    // just the colour.
    PropertyBlock properties = renderer.Properties();
    properties.SetColor("_Color", color);
    renderer.SetProperties(std::move(properties));
}

// First the colour that the area is to get, then one in which it waits.
void FadeIn(MeshRenderer& renderer, Color main) {
    // Holds a Ref and not the plain reference, because the steps run long after this call has
    // returned.
    const auto fade = [area = Ref<MeshRenderer>(renderer)](float seconds, Color from, Color to) {
        return Animate(
            seconds, [=](float share) { SetColor(*area, Lerp(from, to, share)); }, 0, 1);
    };
    // Takes away the colour that a kept renderer may have from its last use.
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
    // Without the first test an empty list would count as ready.
    return !_shapes.empty() &&
           std::all_of(_shapes.begin(), _shapes.end(), [](const Shape& shape) { return shape.triangles->IsReady(); });
}

ReferenceMeshes MeshSplineStepModeDriver::GetReferenceMeshes() {
    // Brings the list up to date first, so this works without a Render before it. Get then waits
    // for each shape in turn.
    PrepareShapes();
    ReferenceMeshes meshes;
    for (const Shape& shape : _shapes) {
        const HintShape& triangles = shape.triangles->Get();
        if (!triangles.fill) continue;
        meshes.push_back(triangles.fill);
        meshes.push_back(triangles.outline);
    }
    return meshes;
}

void MeshSplineStepModeDriver::PrepareShapes() {
    const SplineContainer* container = _host.GetReferenceSplines();
    size_t count = 0;
    for (size_t i = 0; container && i < container->splines.size(); ++i) {
        const Spline& spline = container->splines[i];
        // Leaving out curves without knots also matters further down: a new entry has no knots, so
        // it never equals a curve and always gets its triangles.
        if (!spline.IsClosed() || spline.Knots().empty()) continue;
        if (count == _shapes.size()) _shapes.emplace_back();
        Shape& shape = _shapes[count++];
        // Entries are compared by their place among the closed curves. With a new curve in front,
        // those behind it move up by one and are worked out again unless their knots happen to
        // match.
        if (std::ranges::equal(shape.knots, spline.Knots())) continue;
        shape.knots.assign(spline.Knots().begin(), spline.Knots().end());
        // The task has its own copy of the curve, so the container may change while it runs.
        shape.triangles = Prepared<HintShape>::Begin([spline] { return HintShape::Of(spline, kOutlineThickness); });
    }
    // Drops what is left of a longer list: when three closed curves have become two, the third
    // entry goes.
    _shapes.resize(count);
}

void MeshSplineStepModeDriver::Render(int sortingOrder) {
    // First of all, since a routine of the last hint may still be going through the entries that
    // PrepareShapes changes.
    Hide();
    PrepareShapes();
    if (_shapes.empty()) LogError("The step '" + _host.GetNode().Name() + "' has no closed spline to show.");
    _host.StartRoutine(ShowShapes(sortingOrder));
}

Routine MeshSplineStepModeDriver::ShowShapes(int sortingOrder) {
    // A shape that isn't ready holds up those after it, so the renderers are taken in the order of
    // the curves.
    for (size_t i = 0; i < _shapes.size(); ++i) {
        while (!_shapes[i].triangles->IsReady()) co_await NextFrame{};
        const HintShape& shape = _shapes[i].triangles->Get();
        if (!shape.fill) continue;

        MeshRenderer& fill = Show(*shape.fill, HintRenderResources::MeshMaterial());
        fill.SetSortingLayer(_host.settings.SortingLayerName());
        fill.SetSortingOrder(sortingOrder);
        FadeIn(fill, _host.settings.color);

        MeshRenderer& outline = Show(*shape.outline, HintRenderResources::MarchingAntsMaterial());
        outline.SetSortingLayer(EdgeLayer(_host.settings.RenderLayer()));
        // Puts the edge over its area where the two share a layer.
        outline.SetSortingOrder(sortingOrder + 1);
    }
    // Comes after the last shape, so listeners hear of the step once and find its triangles ready.
    ReferenceChanged.Raise();

    const std::shared_ptr<Material> dashes = HintRenderResources::MarchingAntsMaterial();
    // Goes on until Hide stops it, or ends at once without a material. The phase grows by 0.015
    // every 0.05 seconds, which makes 0.3 a second, and stands still while the host is calm.
    for (float phase = 0; dashes; co_await Seconds{kDashInterval}) {
        if (!_host.isCalm) dashes->SetFloat("_Phase", phase += kDashSpeed * kDashInterval);
    }
}

MeshRenderer& MeshSplineStepModeDriver::Show(const HintMesh& mesh, const std::shared_ptr<Material>& material) {
    // The count never exceeds the size of the list; when they are equal every renderer is in use
    // and one more is needed.
    if (_shown == _renderers.size()) _renderers.emplace_back();
    Ref<MeshRenderer>& renderer = _renderers[_shown++];
    // An entry is empty when it has just been added; otherwise its renderer is used again with new
    // triangles.
    if (!renderer) renderer = Node::Create("HintShape", &_host.GetNode()).Add<MeshRenderer>();
    renderer->mesh->SetVertices(mesh.vertices);
    renderer->mesh->SetIndices(mesh.indices);
    renderer->SetMaterial(material);
    renderer->GetNode().SetActive(true);
    return *renderer;
}

void MeshSplineStepModeDriver::Hide() {
    _host.StopAllRoutines();
    for (const Ref<MeshRenderer>& renderer : _renderers) {
        if (renderer) renderer->GetNode().SetActive(false);
    }
    // Goes together with switching the nodes off: without it the next hint would leave these
    // renderers unused and add new ones.
    _shown = 0;
}

}  // namespace quenrel

#include "Game/DrawScripts/Drawers/LiveStroke.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Mesh.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Drawers/DotCursorController.h"
#include "Game/DrawScripts/Effects/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/DrawScripts/Meshes/MeshStrokeAppearanceApplier.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"

namespace quenrel {

namespace {

constexpr float kSmallestDot = 2.5e-4f;
constexpr size_t kUsualPoints = 1400;

LineMeshRenderer& NewStroke(Node& parent, const LineRuntimeSettings& settings, int sortingOrder) {
    auto& stroke = Node::Create("Stroke", &parent).Add<LineMeshRenderer>();
    stroke.autoRebuild = false;
    stroke.ApplySettings(settings, sortingOrder);
    MeshStrokeAppearanceApplier::Apply(stroke.Stroke(), settings, sortingOrder);
    return stroke;
}

Routine DestroyOnceDrawn(Ref<Node> node) {
    co_await NextFrame{};
    co_await NextFrame{};  // the first may have come before anything was drawn
    if (node) node->Destroy();
}

}  // namespace

void LiveStroke::WarmUp(Component& drawer, const LineRuntimeSettings& settings, const Camera* camera) {
    if (!settings.lineMaterial || !camera || !drawer.GetNode().IsActive()) return;
    if (std::exchange(_warmedUp, settings.lineType) == settings.lineType) return;
    LineMeshRenderer& stroke = NewStroke(drawer.GetNode(), settings, 0);
    const Vec3 inView = camera->GetNode().Position();
    stroke.SetStartWidth(0);
    stroke.SetPositions(std::array{inView, inView + Vec3(kSmallestDot, 0)});
    stroke.Rebuild();
    drawer.StartRoutine(DestroyOnceDrawn(stroke.GetNode()));
}

void LiveStroke::Begin(Node& parent, const LineRuntimeSettings& settings, int sortingOrder) {
    _renderer = NewStroke(parent, settings, sortingOrder);
    _renderer->SetStampLivePreviewMode(_renderer->IsStampMode() &&
                                       LineDrawnTypeUtility::ShouldUseStampLivePreview(settings.lineType));
    if (!_mesh) _mesh = std::make_shared<Mesh>();
    _mesh->Clear();
    _renderer->Stroke()->SetMesh(_mesh);
    _renderer->Reserve(kUsualPoints);
    _control.clear();
    _control.reserve(kUsualPoints);
    _hasTip = false;
    _center.Clear();
    _start = Time::UnscaledNow();

    _cursor = parent.GetBelow<DotCursorController>();
    if (!_cursor) return;
    _cursor->SetSorting(settings.sortingLayerName, sortingOrder);
    _cursor->Show(settings.lineWidth, settings.lineColor);
}

void LiveStroke::HideCursor() {
    if (_cursor) _cursor->Hide();
}

void LiveStroke::Abandon() {
    HideCursor();
    if (_renderer) _renderer->GetNode().Destroy();
}

void LiveStroke::Add(Vec2 point) {
    DropTip();
    _control.push_back(point);
}

bool LiveStroke::MoveTip(Vec2 point) {
    if (_control.back() == point) return false;
    DropTip();
    _control.push_back(point);
    _hasTip = true;
    return true;
}

void LiveStroke::DropTip() {
    if (std::exchange(_hasTip, false)) _control.pop_back();
}

// A tap leaves a line that is hardly one.
Vec2 LiveStroke::EndOfDot(float pixel) const { return _control[0] + Vec2{std::max(pixel, kSmallestDot), 0}; }

void LiveStroke::Show(const StrokeCenterLine::Steps& steps, Resampling resampling, float pixel) {
    if (_cursor) _cursor->Move(_control.back());
    if (_control.size() == 1) MoveTip(EndOfDot(pixel));
    const double now = Time::UnscaledNow();
    const bool isTime =
        _pointsSinceSampled >= resampling.everyNPoints || now - _lastSampled >= resampling.orAfterSeconds;
    if (Length() == 0 || (steps != _center.CurrentSteps() && isTime && _renderer->IsReadyForWholeBuild())) {
        _center.Build(_control, Control().size(), steps);
        _renderer->SetCenter(_center.Points());
        _pointsSinceSampled = 0;
        _lastSampled = now;
    } else {
        const size_t unchanged = _center.Build(_control, Control().size(), _center.CurrentSteps());
        _renderer->GrowCenter(_center.Points(), unchanged);
        ++_pointsSinceSampled;
    }
}

void LiveStroke::CatchUp() {
    if (_renderer && _renderer->IsDirty()) _renderer->RebuildLivePreview();
}

std::shared_ptr<DrawnLine> LiveStroke::Finish(const StrokeCenterLine::Steps& steps, const LineRuntimeSettings& settings,
                                              float pixel) {
    HideCursor();
    DropTip();
    if (_control.size() == 1) Add(EndOfDot(pixel));
    _center.Clear();
    _center.Build(_control, _control.size(), steps);
    LineMeshRenderer& stroke = *std::exchange(_renderer, nullptr);
    stroke.Stroke()->SetMesh(std::make_shared<Mesh>());
    stroke.SetCenterFinal(_center.Points());
    const auto line = DrawnLine::FromMeshStroke(stroke.Stroke());
    line->SetSnapshotFromPoints(stroke.Positions(), stroke.StartWidth() * kInkWidthMul, stroke.StartColor(),
                                stroke.WorldBounds());
    line->DurationMs = std::max(RoundHalfEven((Time::UnscaledNow() - _start) * 1000), 0);
    MeshLineAnimatorFactory::Attach(stroke.Stroke(), settings);
    return line;
}

}  // namespace quenrel

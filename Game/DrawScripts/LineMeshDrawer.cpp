/*
 * Turns the pointer events of an InputRouter into stroke meshes and raises LineDrawn with a record
 * of each finished one. World points gather in `_control`, `_center` makes a smooth line of them,
 * and `_part` shows it. A long stroke is split into several parts, each recorded by itself. Points
 * may wait a little before they are shown, and OnLateUpdate catches up on those. Settings must be
 * there before the first pointer event, since OnDown and BeginPart read them unchecked.
 */
#include "Game/DrawScripts/LineMeshDrawer.h"

#include "Engine/Base/Time.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/CameraController.h"
#include "Game/DrawScripts/DrawnLine.h"
#include "Game/DrawScripts/LineMeshRenderer.h"
#include "Game/DrawScripts/MeshLineAnimatorFactory.h"
#include "Game/DrawScripts/MeshStroke.h"
#include "Game/DrawScripts/MeshStrokeAppearanceApplier.h"
#include "Game/Services/DevicePerformanceManager.h"

namespace quenrel {

namespace {

// In world units. Keeps the two ends of a dot apart however far the view is zoomed in: with a
// pixel of 0.0001 they still lie 0.00025 from each other.
constexpr float kSmallestDot = 2.5e-4f;

}  // namespace

// --- life --------------------------------------------------------------------------------------------------------

void LineMeshDrawer::Initialize(InputRouter* input, Camera* camera) {
    if (!camera) camera = Camera::Main();
    if (!_life.MayInitialize(input, camera)) return;
    if (State() == DrawerState::Active) Deactivate();
    // This has to happen before Bind replaces the view. It also keeps a second call with the same
    // camera from subscribing twice.
    if (Camera* old = _life.View()) {
        if (auto* controller = old->GetNode().Get<CameraController>()) controller->OnZoomChanged.UnsubscribeAll(this);
    }
    _life.Bind(*input, *camera);
    if (auto* controller = camera->GetNode().Get<CameraController>()) {
        controller->OnZoomChanged.Subscribe(this, &LineMeshDrawer::OnZoomChanged);
    }
    _pacing.LookThrough(*camera);
    // No updates until Activate enables the component.
    SetEnabled(false);
}

void LineMeshDrawer::ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int /*stepIndex*/) {
    _life.ApplySettings(std::move(settings));
}

void LineMeshDrawer::SetLineWidth(float value) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineWidth")) settings->lineWidth = value;
}

void LineMeshDrawer::SetLineColor(Color color) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineColor")) settings->lineColor = color;
}

void LineMeshDrawer::Activate() {
    if (!_life.Activate()) return;
    InputRouter& input = *_life.Input();
    input.PrimaryDown.Subscribe(this, &LineMeshDrawer::OnDown);
    input.PrimaryMove.Subscribe(this, &LineMeshDrawer::OnMove);
    input.PrimaryUp.Subscribe(this, &LineMeshDrawer::OnUp);
    input.PrimaryCancelled.Subscribe(this, &LineMeshDrawer::Abandon);
    SetEnabled(true);
}

// A stroke in progress is dropped, not finished. The events go first, so that no further move or
// lift reaches the drawer.
void LineMeshDrawer::Deactivate() {
    if (!_life.Deactivate()) return;
    if (InputRouter* input = _life.Input()) {
        input->PrimaryDown.UnsubscribeAll(this);
        input->PrimaryMove.UnsubscribeAll(this);
        input->PrimaryUp.UnsubscribeAll(this);
        input->PrimaryCancelled.UnsubscribeAll(this);
    }
    Abandon();
    SetEnabled(false);
}

// Whoever disables the component from outside must not leave it subscribed or with half a stroke.
void LineMeshDrawer::OnDisabled() {
    if (State() == DrawerState::Active) Deactivate();
}

void LineMeshDrawer::Shutdown() {
    Deactivate();
    _life.Shutdown();
}

// The size of a pixel in the world depends on the zoom, and LineSteps and the dot are measured by
// it.
void LineMeshDrawer::OnZoomChanged(float /*orthographicSize*/) { _pacing.LookThrough(*_life.View()); }

// --- the pointer -------------------------------------------------------------------------------------------------

void LineMeshDrawer::OnDown(Vec2 screenPos) {
    // `_drawing` stays false here, so the moves and the lift that follow are ignored too.
    if (_life.Input()->IsPointerOverUI()) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    _drawing = true;
    // Once for the whole stroke: the parts that GoOnInNewPart adds go on with the same pacing.
    _pacing.BeginStroke(p);
    BeginPart({});
    AddPoint(p);
    if (!_dotCursorController) return;
    _dotCursorController->Show(_life.Settings()->lineWidth, _life.Settings()->lineColor);
    _dotCursorController->Move(p);
}

void LineMeshDrawer::OnMove(Vec2 screenPos) {
    if (!_drawing) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    const float bend = StrokePacing::Bend(_control);
    // `_control` is never empty while drawing, as OnDown puts in the first point. Points that are
    // too near are left out, but the cursor still follows them.
    if (_pacing.IsFarEnough(p, _control.back(), bend)) AddPoint(p, bend);
    if (_dotCursorController) _dotCursorController->Move(p);
}

void LineMeshDrawer::OnUp(Vec2 screenPos) {
    if (!_drawing) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    // The last point counts even if it was too near for OnMove, unless it is within 0.00001 of the
    // one before. It needs no AddPoint, because FinishPart builds the line anew anyway.
    if ((p - _control.back()).LengthSquared() > 1e-10f) _control.push_back(p);
    _drawing = false;
    if (_dotCursorController) _dotCursorController->Hide();
    FinishPart();
}

// Takes away just the part in progress. Parts that were finished earlier stay, since FinishPart
// has let go of them.
void LineMeshDrawer::Abandon() {
    _drawing = false;
    if (_part) _part->GetNode().Destroy();
    if (_dotCursorController) _dotCursorController->Hide();
}

// --- the stroke --------------------------------------------------------------------------------------------------

void LineMeshDrawer::BeginPart(std::span<const Vec2> control) {
    const LineRuntimeSettings& settings = *_life.Settings();
    _part = Node::Create("Stroke", &GetNode()).Add<LineMeshRenderer>();
    // The mesh is rebuilt from OnLateUpdate instead, at most once a frame by that path, however
    // many points came in.
    _part->autoRebuild = false;
    _part->ApplySettings(settings, _sortingOrder);
    MeshStrokeAppearanceApplier::Apply(_part->Stroke(), settings, _sortingOrder);
    // These two are so even that a live build with fewer stamps would show.
    const bool isEven =
        settings.lineType == LineDrawnType::StampSoft || settings.lineType == LineDrawnType::StampHighlighter;
    _part->SetStampLivePreviewMode(_part->IsStampMode() && !isEven);
    _control.assign(control.begin(), control.end());
    // The center line grows out of `_control`, so the two have to start over together.
    _center.Clear();
    // Each part is timed by itself, so its DurationMs leaves out the parts before it.
    _partStart = Time::UnscaledNow();
}

void LineMeshDrawer::AddPoint(Vec2 point, float bend) {
    _control.push_back(point);
    _pacing.Follow(point, bend);
    ++_pointsNotShown;
    // The end of a line costs next to nothing, so it is never late. Only all of it has to wait for its turn.
    const bool isCheap = _control.size() < 4 || _center.CanExtend(LineSteps());
    if (isCheap || _pointsNotShown >= DevicePerformanceManager::UpdateEveryNPoints()) ShowLine();
    // Checked after showing, since only ShowLine makes the center line longer. Points that still
    // wait don't count yet.
    if (_center.Points().size() >= static_cast<size_t>(DevicePerformanceManager::MaxPointsPerStroke())) GoOnInNewPart();
}

void LineMeshDrawer::OnLateUpdate() {
    if (!_drawing) return;
    const bool isTime = Time::UnscaledNow() - _lastShown >= DevicePerformanceManager::MaxUpdateDelay();
    if (_pointsNotShown > 0 && isTime) ShowLine();
    if (_part->IsDirty()) _part->RebuildLivePreview();
}

// Both the curve step and the pixel set lower limits. With a step of 0.001, a pixel of 0.002 and a
// speed of 1, samples are at least max(0.00075, 0.0034, 0.0005) = 0.0034 apart, and `step` becomes
// 0.002. A higher speed lowers the pixel's share from 2.4 to 1.7.
StrokeCenterLine::Steps LineMeshDrawer::LineSteps() const {
    const float step = _pacing.Step(), pixel = _pacing.Pixel();
    return {.curveStep = step,
            .maxSubdiv = DevicePerformanceManager::MaxSubdiv(),
            .minSampleDistance = std::max({step * 0.75f, pixel * (2.4f - 0.7f * _pacing.Speed01()), 5e-4f}),
            .minDistance = std::max(step * 0.35f, pixel * 0.9f),
            .step = std::max(step, pixel)};
}

void LineMeshDrawer::ShowLine(bool isFinal) {
    _pointsNotShown = 0;
    _lastShown = Time::UnscaledNow();
    const Vec2 start = _control.front();
    // A mesh needs at least two center points, so a tap becomes a tiny line with round caps.
    const std::array dot = {start, start + Vec2{std::max(_pacing.Pixel(), kSmallestDot), 0}};
    const bool isDot = _control.size() == 1;
    // The live line was extended bit by bit, with steps that may have changed on the way. The
    // final one is built from all points with the same steps.
    if (isFinal) _center.Clear();
    const size_t unchanged = isDot ? 0 : _center.Build(_control, LineSteps());
    const std::span<const Vec2> center = isDot ? dot : _center.Points();
    isFinal ? _part->SetCenterFinal(center) : _part->SetCenter(center, unchanged);
}

void LineMeshDrawer::FinishPart() {
    ShowLine(true);
    LineMeshRenderer& part = *_part;
    // Let go before LineDrawn is raised: a receiver that deactivates the drawer runs into Abandon,
    // which would otherwise destroy the finished stroke.
    _part = nullptr;
    const LineRuntimeSettings& settings = *_life.Settings();
    const auto line = DrawnLine::FromMeshStroke(part.Stroke());
    line->SetSnapshotFromPoints(part.Positions(), settings.lineWidth * kInkWidthMul, settings.lineColor,
                                part.WorldBounds());
    line->SetLineTypeForSave(settings.lineType);
    line->DurationMs = std::max(RoundHalfEven((Time::UnscaledNow() - _partStart) * 1000), 0);
    MeshLineAnimatorFactory::Attach(part.Stroke(), settings);
    LineDrawn.Raise(line);
}

// The new part starts with the last stretch of the old one, so that there is no gap between them.
void LineMeshDrawer::GoOnInNewPart() {
    // Copied out, because BeginPart overwrites `_control` and can't be given a view into it.
    const std::array last = {_control[_control.size() - 2], _control.back()};
    FinishPart();
    if (!_drawing) return;  // the receiver had enough
    BeginPart(last);
    ShowLine();
}

}  // namespace quenrel

#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

// --- life --------------------------------------------------------------------------------------------------------

void LineMeshDrawer::Initialize(InputRouter* input, Camera* camera) {
    if (!camera) camera = Camera::Main();
    if (!_life.MayInitialize(input, camera)) return;
    if (State() == DrawerState::Active) Deactivate();
    _life.Bind(*input, *camera);
    _pacing.LookThrough(*camera);
    SetEnabled(false);
}

void LineMeshDrawer::ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int /*stepIndex*/) {
    if (_life.ApplySettings(std::move(settings))) _stroke.WarmUp(*this, *_life.Settings(), _life.View());
}

void LineMeshDrawer::SetLineWidth(float value) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineWidth")) settings->lineWidth = value;
}

void LineMeshDrawer::SetLineColor(Color color) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineColor")) settings->lineColor = color;
}

void LineMeshDrawer::Activate() {
    if (_life.Activate(this, &LineMeshDrawer::OnDown, &LineMeshDrawer::OnMove, &LineMeshDrawer::OnUp,
                       &LineMeshDrawer::Abandon))
        SetEnabled(true);
}

void LineMeshDrawer::Deactivate() {
    if (!_life.Deactivate(this)) return;
    Abandon();
    SetEnabled(false);
}

void LineMeshDrawer::OnDisabled() {
    if (State() == DrawerState::Active) Deactivate();
}

void LineMeshDrawer::Shutdown() {
    Deactivate();
    _life.Shutdown();
}

// --- the pointer -------------------------------------------------------------------------------------------------

void LineMeshDrawer::OnDown(Vec2 screenPos) {
    if (_life.Input()->IsPointerOverUI()) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    _drawing = true;
    _pacing.BeginStroke(p);
    _stroke.Begin(GetNode(), *_life.Settings(), _sortingOrder);
    AddPoint(p);
}

void LineMeshDrawer::OnMove(Vec2 screenPos) {
    if (!_drawing) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    const float bend = StrokePacing::Bend(_stroke.Control());
    if (_pacing.IsFarEnough(p, _stroke.Control().back(), bend)) {
        AddPoint(p, bend);
    } else if (_stroke.MoveTip(p)) {
        ShowStroke();
    }
}

void LineMeshDrawer::OnUp(Vec2 screenPos) {
    if (!std::exchange(_drawing, false) || !_stroke.IsUnderWay()) return;
    const Vec2 p = _life.View()->ScreenToWorld(screenPos).XY();
    if ((p - _stroke.Control().back()).LengthSquared() > 1e-10f) _stroke.Add(p);
    FinishPart();
}

void LineMeshDrawer::Abandon() {
    if (!std::exchange(_drawing, false)) return;
    _stroke.Abandon();
}

void LineMeshDrawer::OnLateUpdate() {
    if (_drawing) _stroke.CatchUp();
}

// --- the stroke --------------------------------------------------------------------------------------------------

void LineMeshDrawer::AddPoint(Vec2 point, float bend) {
    _stroke.Add(point);
    _pacing.Follow(point, bend);
    ShowStroke();
    if (_stroke.Length() >= static_cast<size_t>(DevicePerformanceManager::MaxPointsPerStroke())) GoOnInNewPart();
}

StrokeCenterLine::Steps LineMeshDrawer::LineSteps() const {
    const float step = _pacing.Step(), pixel = _pacing.Pixel();
    return {.curveStep = step,
            .maxSubdiv = DevicePerformanceManager::MaxSubdiv(),
            .minSampleDistance = std::max({step * 0.75f, pixel * (2.4f - 0.7f * _pacing.Speed01()), 5e-4f}),
            .minDistance = std::max(step * 0.35f, pixel * 0.9f),
            .step = std::max(step, pixel),
            .tremor = 0.6f * pixel};
}

void LineMeshDrawer::ShowStroke() {
    _stroke.Show(LineSteps(),
                 {DevicePerformanceManager::UpdateEveryNPoints(), DevicePerformanceManager::MaxUpdateDelay()},
                 _pacing.Pixel());
}

void LineMeshDrawer::FinishPart() {
    const auto line = _stroke.Finish(LineSteps(), *_life.Settings(), _pacing.Pixel());
    line->SetLineTypeForSave(_life.Settings()->lineType);
    LineDrawn.Raise(line);
}

// The new part starts with the last stretch of the old one, so that there is no gap between them.
void LineMeshDrawer::GoOnInNewPart() {
    const auto last = _stroke.Control().last(2);
    const std::array stretch = {last[0], last[1]};
    FinishPart();
    if (!_drawing) return;  // the receiver had enough
    _stroke.Begin(GetNode(), *_life.Settings(), _sortingOrder);
    for (const Vec2 point : stretch) _stroke.Add(point);
    ShowStroke();
}

}  // namespace quenrel

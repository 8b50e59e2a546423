#include "Game/DrawScripts/Drawers/MeshDrawer.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

// --- life --------------------------------------------------------------------------------------------------------

void MeshDrawer::Bind(InputRouter& input, Camera& camera) {
    if (State() == DrawerState::Active) Deactivate();
    _life.Bind(input, camera);
    _pacing.LookThrough(camera);
    SetEnabled(false);
}

void MeshDrawer::ApplySettings(std::shared_ptr<LineRuntimeSettings> settings, int stepIndex) {
    if (!_life.ApplySettings(settings)) return;
    _stepIndex = std::max(stepIndex, 0);
    _stroke.WarmUp(*this, *settings, _life.View());
}

void MeshDrawer::SetLineWidth(float value) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineWidth")) settings->lineWidth = value;
}

void MeshDrawer::SetLineColor(Color color) {
    if (LineRuntimeSettings* settings = _life.SettingsFor("SetLineColor")) settings->lineColor = color;
}

void MeshDrawer::Activate() {
    if (_life.Activate(this, &MeshDrawer::OnPointerDown, &MeshDrawer::OnPointerMove, &MeshDrawer::OnPointerUp,
                       &MeshDrawer::Interrupt))
        SetEnabled(true);
}

void MeshDrawer::Deactivate() {
    if (!_life.Deactivate(this)) return;
    Interrupt();
    SetEnabled(false);
}

void MeshDrawer::OnDisabled() {
    if (State() == DrawerState::Active) Deactivate();
}

void MeshDrawer::Shutdown() {
    Deactivate();
    _life.Shutdown();
}

// --- the pointer -------------------------------------------------------------------------------------------------

void MeshDrawer::OnPointerDown(Vec2 screenPos) {
    if (!_life.Input()->IsPointerOverUI()) OnDown(InWorld(screenPos));
}

void MeshDrawer::OnPointerMove(Vec2 screenPos) {
    if (_drawing) OnMove(InWorld(screenPos));
}

void MeshDrawer::OnPointerUp(Vec2 screenPos) {
    if (std::exchange(_drawing, false) && _stroke.IsUnderWay()) OnUp(InWorld(screenPos));
}

void MeshDrawer::Interrupt() {
    if (std::exchange(_drawing, false)) OnInterrupted();
}

// --- the stroke --------------------------------------------------------------------------------------------------

void MeshDrawer::BeginStroke(Vec2 point) {
    _drawing = true;
    _life.BeginStroke();
    _pacing.BeginStroke(point);
    _stroke.Begin(GetNode(), _life.StrokeSettings(), _sortingOrder);
}

// The new part starts with the last stretch of the old one, so that there is no gap between them.
bool MeshDrawer::CutStroke() {
    const auto last = _stroke.Control().last(2);
    const std::array stretch = {last[0], last[1]};
    FinishPart();
    if (!_drawing) return false;
    _stroke.Begin(GetNode(), _life.StrokeSettings(), _sortingOrder);
    for (const Vec2 point : stretch) _stroke.Add(point);
    return true;
}

void MeshDrawer::OnLateUpdate() {
    if (_drawing) _stroke.CatchUp();
}

}  // namespace quenrel

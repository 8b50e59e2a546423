#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

void LineMeshDrawer::Initialize(InputRouter* input, Camera* camera) {
    if (!camera) camera = Camera::Main();
    if (_life.MayInitialize(input, camera)) Bind(*input, *camera);
}

// --- the pointer -------------------------------------------------------------------------------------------------

void LineMeshDrawer::OnDown(Vec2 p) {
    BeginStroke(p);
    AddPoint(p);
}

void LineMeshDrawer::OnMove(Vec2 p) {
    const float bend = StrokePacing::Bend(_stroke.Control());
    if (_pacing.IsFarEnough(p, _stroke.Control().back(), bend)) {
        AddPoint(p, bend);
    } else if (_stroke.MoveTip(p)) {
        ShowStroke();
    }
}

void LineMeshDrawer::OnUp(Vec2 p) {
    if ((p - _stroke.Control().back()).LengthSquared() > 1e-10f) _stroke.Add(p);
    FinishPart();
}

// --- the stroke --------------------------------------------------------------------------------------------------

void LineMeshDrawer::AddPoint(Vec2 point, float bend) {
    _stroke.Add(point);
    _pacing.Follow(point, bend);
    ShowStroke();
    const bool isFull = _stroke.Length() >= static_cast<size_t>(DevicePerformanceManager::MaxPointsPerStroke());
    if (isFull && CutStroke()) ShowStroke();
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
    const auto line = _stroke.Finish(LineSteps(), _life.StrokeSettings(), _pacing.Pixel());
    line->SetLineTypeForSave(_life.StrokeSettings().lineType);
    LineDrawn.Raise(line);
}

}  // namespace quenrel

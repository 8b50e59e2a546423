#include "Game/DadiZaze/Battle/SimpleLineInput.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Material.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"

namespace quenrel {

namespace {
constexpr float kPointMinDistance = 0.01f;
}

void SimpleLineInput::Init(Camera* camera) { _camera = camera; }

void SimpleLineInput::Enable(bool value) {
    _isListening = value;
    if (!value) DropStroke();
}

void SimpleLineInput::StartInput() {
    if (inputRouter) inputRouter->StartInput();
}

void SimpleLineInput::StopInput() {
    if (inputRouter) inputRouter->StopInput();
}

void SimpleLineInput::OnEnabled() {
    if (!inputRouter) return;
    inputRouter->PrimaryDown.Subscribe(this, &SimpleLineInput::BeginStroke);
    inputRouter->PrimaryMove.Subscribe(this, &SimpleLineInput::Append);
    inputRouter->PrimaryUp.Subscribe(this, &SimpleLineInput::EndStroke);
    inputRouter->PrimaryCancelled.Subscribe(this, &SimpleLineInput::DropStroke);  // else it would stay on the sheet
}

void SimpleLineInput::OnDisabled() {
    if (!inputRouter) return;
    inputRouter->PrimaryDown.UnsubscribeAll(this);
    inputRouter->PrimaryMove.UnsubscribeAll(this);
    inputRouter->PrimaryUp.UnsubscribeAll(this);
    inputRouter->PrimaryCancelled.UnsubscribeAll(this);
}

void SimpleLineInput::BeginStroke(Vec2 pixel) {
    if (!_isListening || !_camera) return;
    DropStroke();
    auto& line = Node::Create("DadiZazeStroke", &GetNode()).Add<LineMeshRenderer>();
    line.autoRebuild = false;
    line.SetStartWidth(lineWidth);
    line.SetEndWidth(lineWidth);
    line.SetStartColor(lineColor);
    line.SetEndColor(lineColor);
    line.SetSortingLayerName(sortingLayerName);
    line.SetSortingOrder(sortingOrder);
    line.SetZ(lineZ);
    if (!lineMaterial.empty()) line.SetMaterial(Material::Load(lineMaterial));
    _current = line;
    _strokeStartTime = Time::Now();
    Append(pixel);
}

void SimpleLineInput::Append(Vec2 pixel) {
    if (!_current || !_camera) return;
    const Vec2 point = _camera->ScreenToWorld(pixel).XY();
    if (!_points.empty() && Distance(point, _points.back()) < kPointMinDistance) return;
    _points.push_back(point);
    _current->GrowCenter(_points, _points.size() - 1);
}

void SimpleLineInput::EndStroke(Vec2 pixel) {
    if (!_current) return;
    Append(pixel);
    const double duration = Time::Now() - _strokeStartTime;
    _lastStrokeTimeMs = RoundHalfEven(duration * 1000);
    SpellStrokeLine line{.DurationSec = static_cast<float>(duration), .Renderer = std::exchange(_current, nullptr)};
    for (const Vec2 point : _points) line.Points.emplace_back(point, lineZ);
    StrokeCompleted.Raise(line);
}

void SimpleLineInput::DropStroke() {
    if (_current) _current->GetNode().Destroy();
    _points.clear();
}

}  // namespace quenrel

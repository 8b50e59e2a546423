#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLiveStroke.h"

#include "Engine/Base/Time.h"
#include "Engine/Graphics/Mesh.h"
#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Meshes/MeshStroke.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

namespace quenrel {

namespace {

constexpr size_t kUsualPoints = 4096;
constexpr float kUnseen = 0.001f;  // units; with more, long bends show facets
constexpr size_t kShort = 24;      // points
constexpr double kAtLast = std::numeric_limits<double>::infinity();

}  // namespace

void RemoteLiveStroke::Begin(std::unique_ptr<IReplayLineRenderer> line, LineDataForSave look, Vec3 start,
                             const RemoteStrokeBudget& budget) {
    Abandon();
    _line = std::move(line);
    _look = std::move(look);
    _z = start.z;
    _budget = budget;
    if (LineMeshRenderer* renderer = _line->TryGetLineMeshRenderer()) {
        if (!_mesh) _mesh = std::make_shared<Mesh>();
        _mesh->Clear();
        renderer->Stroke()->SetMesh(_mesh);
        renderer->Reserve(std::max(kUsualPoints, _raw.capacity()));
    }
    _raw.reserve(kUsualPoints);
    Restart(start.XY());
}

void RemoteLiveStroke::Restart(Vec2 start) {
    _waiting.Clear();
    _center.Clear();
    _raw.assign(1, start);
    _lastAdmitted = start;
    _length = _expectedPoints = 0;
    _rawShown = 0;
    _nextRebuild = 0;
}

void RemoteLiveStroke::Abandon() {
    if (const auto line = std::exchange(_line, nullptr); line && line->IsValid()) line->SceneObject()->Destroy();
}

// --- points ----------------------------------------------------------------------------------------------------------

void RemoteLiveStroke::Append(std::span<const float> xs, std::span<const float> ys) {
    _batch.clear();
    for (size_t i = 0; i < xs.size(); ++i) {
        if (const Vec2 point{xs[i], ys[i]}; Admit(point)) _batch.push_back(point);
    }
    _waiting.Add(_batch, Time::UnscaledNow());
}

bool RemoteLiveStroke::Admit(Vec2 point) {
    if (point == _lastAdmitted) return false;  // the start comes a second time
    const float way = Distance(point, _lastAdmitted), width = _look.LineWidth;
    const float samples =
        std::min(std::ceil(way / _budget.steps.curveStep), static_cast<float>(_budget.steps.maxSubdiv));
    const float length = _length + way, points = _expectedPoints + std::max(samples, 1.0f);
    if (!(length <= kLongest && points <= kMostPoints && (length + points * width) * width <= kMostInk)) return false;
    _length = length;
    _expectedPoints = points;
    _lastAdmitted = point;
    return true;
}

void RemoteLiveStroke::CorrectIfShort(std::span<const float> xs, std::span<const float> ys) {
    const size_t count = std::min(xs.size(), ys.size());
    if (count < 2 || count > kShort || _center.Points().size() > kShort) return;
    Restart({xs[0], ys[0]});
    for (size_t i = 0; i < count; ++i) {
        if (const Vec2 point{xs[i], ys[i]}; Admit(point)) _raw.push_back(point);
    }
    Show();
}

// --- the line --------------------------------------------------------------------------------------------------------

void RemoteLiveStroke::Update() {
    const double now = Time::UnscaledNow();
    for (int taken = 0; taken < _budget.pointsAFrame; ++taken) {
        const std::optional<Vec2> point = _waiting.TakeDue(now);
        if (!point) break;
        _raw.push_back(*point);
        _lastMoved = now;
    }
    const auto fresh = static_cast<int>(_raw.size() - _rawShown);
    if (_raw.size() < 2 || fresh == 0 || now < _nextRebuild) return;
    const bool isResting = now - _lastMoved >= _budget.interval;  // then no more points are on their way
    if (fresh >= _budget.minNewPoints || isResting) Show();
}

void RemoteLiveStroke::Show() {
    const size_t unchanged = _center.Build(_raw, _raw.size(), _budget.steps);
    const std::span<const Vec2> points = _center.Points();
    _line->SetPositionCount(static_cast<int>(points.size()));
    for (size_t i = unchanged; i < points.size(); ++i) _line->SetPosition(static_cast<int>(i), Vec3(points[i], _z));
    _line->RebuildIfNeeded();  // in no batch, so stamps are as good as they get from the start
    _rawShown = _raw.size();
    _nextRebuild = Time::UnscaledNow() + _budget.interval;
}

LineDataForSave RemoteLiveStroke::Finish() {
    while (const std::optional<Vec2> point = _waiting.TakeDue(kAtLast)) _raw.push_back(*point);
    _center.Build(_raw, _raw.size(), _budget.steps);
    LineDataForSave stroke = std::move(_look);
    // Colouring in leaves very many points. But stamps would lie elsewhere if the way was a little shorter.
    const float tolerance = LineDrawnTypeUtility::IsStamp(stroke.LineType) ? 0 : kUnseen;
    for (const Vec2 point : RealtimeFinalStrokeTrafficOptimizer::DropStraightStretches(_center.Points(), tolerance)) {
        stroke.Points.emplace_back(point, _z);
    }
    Abandon();
    return stroke;
}

}  // namespace quenrel

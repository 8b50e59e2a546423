#include "Game/Multiplayer/Ghosts/GhostHand.h"

#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Strokes/GrowingLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/Multiplayer/Ghosts/StrokePace.h"
#include "Game/Multiplayer/Timeline/ReplayPoints.h"

namespace quenrel {

namespace {

constexpr double kMostToMakeUpFor = 0.1;  // seconds; after a longer break it goes on from there

RebuildThrottle::Cost CostOf(LineDrawnType type) {
    if (!IsRenderedAsStampLine(type, DevicePerformanceManager::ActiveLevel())) return RebuildThrottle::Cost::Ribbon;
    return LineDrawnTypeUtility::IsHeavyStampLineType(type) ? RebuildThrottle::Cost::HeavyStamps
                                                            : RebuildThrottle::Cost::Stamps;
}

// Zero where the stroke stands still.
Vec2 GetDirectionForPen(std::span<const Vec3> points, size_t index) {
    const Vec3 before = points[index - (index > 0)], here = points[index];
    const Vec3 after = points[std::min(index + 1, points.size() - 1)];
    for (const Vec3 way : {after - before, here - before, after - here}) {
        if (way.LengthSquared() > 1e-6f) return way.XY();
    }
    return {};
}

}  // namespace

GhostHand::GhostHand(const PreparedReplay& replay, PenMarker* pen)
    : _personality(replay.Personality),
      _rng(replay.Rng),
      _pen(pen),
      _useLightweightMarkerUpdates(DevicePerformanceManager::ActiveLevel() == PerformanceLevel::Low),
      _due(Time::RealNow()) {}

double GhostHand::CatchUp() { return _due = std::max(_due, Time::RealNow() - kMostToMakeUpFor); }

float GhostHand::TimeLeftOf(float pause) {
    CatchUp();
    _due += static_cast<double>(pause);
    return std::max(static_cast<float>(_due - Time::RealNow()), 0.0f);
}

Routine GhostHand::DrawLineAsync(IReplayLineRenderer& line, const LinePlaybackInfo& stroke) {
    SetupMarker(stroke);
    const StrokePace pace(stroke.Points, stroke.SecPerPoint, _personality, _rng);
    GrowingLine growing(line, stroke.Points, CostOf(stroke.Data.LineType));
    const double start = CatchUp();
    _due += static_cast<double>(pace.Duration());
    while (!pace.IsInstant()) {
        const float t = static_cast<float>(Time::RealNow() - start) / pace.Duration();
        if (growing.GrowTo(pace.PointsAt(t))) UpdateMarkerPose(stroke.Points, growing.Drawn() - 1);
        if (t >= 1 || growing.Drawn() == stroke.PointCount()) break;
        co_await NextFrame{};
    }
    growing.Complete();
    if (!_pen) co_return;
    _pen->MoveTo(stroke.Points.back());
    _pen->Lift();
}

void GhostHand::ReachFor(const LinePlaybackInfo& stroke, float seconds) {
    if (_pen) _pen->TravelTo(stroke.Points.front(), seconds);
}

void GhostHand::SetupMarker(const LinePlaybackInfo& stroke) {
    if (!_pen) return;
    const LineDataForSave& saved = stroke.Data;
    _pen->Press(stroke.Points.front(), saved.LineWidth, saved.LineColor,
                ReplayLineFactory::NormalizeSortingLayer(saved), saved.SortingOrder);
    _pen->PulseMarkerAtStrokeStart(_personality.MarkerScalePulse);
}

void GhostHand::UpdateMarkerPose(std::span<const Vec3> points, int index) {
    if (!_pen || (_useLightweightMarkerUpdates && ++_markerUpdates % 2 != 0)) return;
    const float turnRate = _personality.MarkerRotationSmooth;
    const PenMarker::Ease ease = _useLightweightMarkerUpdates
                                     ? PenMarker::Ease{0.75f, 0.12f, std::min(turnRate, 10.0f)}
                                     : PenMarker::Ease{_personality.MarkerFollowLerp, 0.18f, turnRate};
    const auto at = static_cast<size_t>(index);
    _pen->Follow(points[at], GetDirectionForPen(points, at), ease);
}

}  // namespace quenrel

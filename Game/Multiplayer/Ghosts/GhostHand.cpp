#include "Game/Multiplayer/Ghosts/GhostHand.h"

#include "Game/DrawScripts/Strokes/GrowingLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/Multiplayer/Timeline/ReplayPoints.h"

namespace quenrel {

namespace {

RebuildThrottle::Cost CostOf(LineDrawnType type) {
    if (!IsRenderedAsStampLine(type, DevicePerformanceManager::ActiveLevel())) return RebuildThrottle::Cost::Ribbon;
    return IsHeavyStampType(type) ? RebuildThrottle::Cost::HeavyStamps : RebuildThrottle::Cost::Stamps;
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

GhostHand::GhostHand(const PreparedReplay& replay, PenMarker* pen, ReplayClock& clock)
    : _personality(replay.Personality),
      _pen(pen),
      _clock(clock),
      _useLightweightMarkerUpdates(DevicePerformanceManager::ActiveLevel() == PerformanceLevel::Low) {}

Routine GhostHand::Until(double moment) {
    while (_clock.Now() + kTimeSlack < moment) co_await NextFrame{};
    _clock.CatchUp(moment);
}

Routine GhostHand::ReachFor(const LinePlaybackInfo& stroke) {
    const double left = stroke.Begins - _clock.Now();
    if (_pen && left > 0) _pen->TravelTo(stroke.Points.front(), static_cast<float>(left));
    co_await Until(stroke.Begins);
}

Routine GhostHand::DrawLineAsync(IReplayLineRenderer& line, const LinePlaybackInfo& stroke) {
    SetupMarker(stroke);
    if (stroke.Pace.IsInstant() || _clock.Now() >= stroke.Ends) {
        DrawAtOnce(line, stroke);
    } else {
        co_await Grow(line, stroke);
    }
    if (!_pen) co_return;
    _pen->MoveTo(stroke.Points.back());
    _pen->Lift();
}

void GhostHand::DrawAtOnce(IReplayLineRenderer& line, const LinePlaybackInfo& stroke) {
    line.BeginBatch();
    line.SetPositions(stroke.Points);
    line.EndBatch();
}

Routine GhostHand::Grow(IReplayLineRenderer& line, const LinePlaybackInfo& stroke) {
    GrowingLine growing(line, stroke.Points, CostOf(stroke.Data.LineType));
    while (true) {
        const float t = static_cast<float>(_clock.Now() - stroke.Begins) / stroke.Pace.Duration();
        if (growing.GrowTo(stroke.Pace.PointsAt(t))) UpdateMarkerPose(stroke.Points, growing.Drawn() - 1);
        if (t >= 1 || growing.Drawn() == stroke.PointCount()) break;
        co_await NextFrame{};
    }
    growing.Complete();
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

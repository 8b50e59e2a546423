#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PointPlayout.h"

namespace quenrel {

namespace {

constexpr double kLongestBatch = 1.0 / 30;  // no batch holds more of the pen's time; longer gaps were rests or delays
constexpr double kLearning = 0.08;          // how much one gap changes what is usual
constexpr double kHurry = 0.92;             // a batch is played in this share of its time

}  // namespace

void PointPlayout::Clear() {
    _points.clear();
    _next = 0;
    _lastArrival.reset();
    _busyUntil = 0;
}

void PointPlayout::Add(std::span<const Vec2> batch, double now) {
    if (const auto last = std::exchange(_lastArrival, now); last && now - *last < kLongestWait) {
        _usualGap += (now - *last - _usualGap) * kLearning;
    }
    const double start = std::max(now, _busyUntil);
    _busyUntil = std::min(start + std::min(_usualGap, kLongestBatch) * kHurry, now + kLongestWait);
    const double each = (_busyUntil - start) / static_cast<double>(std::max<size_t>(batch.size(), 1));
    for (size_t i = 0; i < batch.size(); ++i) _points.push_back({batch[i], start + each * static_cast<double>(i)});
}

std::optional<Vec2> PointPlayout::TakeDue(double now) {
    if (IsEmpty() || _points[_next].due > now) return std::nullopt;
    return _points[_next++].point;
}

}  // namespace quenrel

/*
 * Thins out lines in two separate ways, and neither moves a point: what remains are points of the
 * input. DropStraightStretches goes by shape. SimplifyFinalStroke pairs a stroke's coordinates,
 * has SimplifyPoints thin them by distance and then by number, and writes them back as two lists
 * of equal length.
 */
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

namespace quenrel {

// From the last point kept it reaches on while all points between lie close to the segment to the
// next one; the point before the first failure is kept and becomes the new start. Measuring to the
// segment, not to an endless line, is what keeps the turning point of a way there and back.
std::vector<Vec2> RealtimeFinalStrokeTrafficOptimizer::DropStraightStretches(std::span<const Vec2> line,
                                                                             float tolerance) {
    constexpr size_t kMostDropped = 256;  // at once: each is looked at for each that follows
    constexpr float kLong = 0.5f;
    std::vector<Vec2> kept;
    size_t last = 0;  // that was kept
    const auto isStraightTo = [&](size_t next) {
        const auto between = line.subspan(last + 1, next - last - 1);
        // A longer gap counts as bent, so even a perfectly straight line keeps at least one point
        // in 257.
        return between.size() <= kMostDropped && std::ranges::all_of(between, [&](Vec2 point) {
                   return SquaredDistanceToSegment(point, line[last], line[next]) <= tolerance * tolerance;
               });
    };
    for (size_t i = 0; i < line.size(); ++i) {
        // Both ends are kept untested. At i = 0 nothing would lie between, and the first point
        // would be dropped.
        if (i > 0 && i + 1 < line.size() && isStraightTo(i + 1)) continue;
        // A ribbon rounds a bend off from half way to its neighbours, so one of them has to be close.
        if (i > last + 1 && Distance(line[last], line[i]) > kLong) kept.push_back(line[i - 1]);
        kept.push_back(line[i]);
        last = i;
    }
    return kept;
}

// A budget above the count drops nothing: 150 points may keep 200. Above 1500 it is a quarter,
// rounded down: 1501 gives 375.
int RealtimeFinalStrokeTrafficOptimizer::ResolveMaxRecoveryPoints(int pointCount) {
    if (pointCount <= 120) return pointCount;
    if (pointCount <= 500) return 200;
    return pointCount <= 1500 ? 500 : pointCount / 4;
}

std::vector<Vec3> RealtimeFinalStrokeTrafficOptimizer::SimplifyPoints(std::span<const Vec3> points, int maxPoints,
                                                                      float minPointDistanceWorld) {
    if (points.size() < 2) return {points.begin(), points.end()};
    const float distance = std::max(minPointDistanceWorld, 0.0f);
    std::vector<Vec3> kept;
    kept.reserve(points.size());
    kept.push_back(points.front());
    for (const Vec3 point : points.subspan(1, points.size() - 2)) {
        if ((point - kept.back()).LengthSquared() >= distance * distance) kept.push_back(point);
    }
    kept.push_back(points.back());

    const int count = static_cast<int>(points.size());
    // The return for fewer than two points keeps the clamp's range valid and the budget at 2 or
    // more, so the division below is never by 0.
    const int budget = maxPoints > 0 ? std::clamp(maxPoints, 2, count) : ResolveMaxRecoveryPoints(count);
    if (static_cast<int>(kept.size()) <= budget) return kept;
    std::vector<Vec3> even;
    for (int i = 0; i < budget; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(budget - 1);
        // With 10 points kept and a budget of 4, the shares 0, 1/3, 2/3 and 1 of 9 pick the points
        // 0, 3, 6 and 9.
        even.push_back(kept[static_cast<size_t>(RoundHalfEven(share * static_cast<float>(kept.size() - 1)))]);
    }
    return even;
}

FinalStrokeData RealtimeFinalStrokeTrafficOptimizer::SimplifyFinalStroke(FinalStrokeData stroke, int maxPoints,
                                                                         float minPointDistanceWorld) {
    std::vector<Vec3> points(static_cast<size_t>(GetPointCount(stroke)));
    if (points.size() < 2) return stroke;
    for (size_t i = 0; i < points.size(); ++i) points[i] = {stroke.xs[i], stroke.ys[i], 0};
    points = SimplifyPoints(points, maxPoints, minPointDistanceWorld);

    // New lists, so that a stroke that is kept doesn't hold on to the room of the points it has lost.
    stroke.xs = std::vector<float>(points.size());
    stroke.ys = std::vector<float>(points.size());
    std::ranges::transform(points, stroke.xs.begin(), &Vec3::x);
    std::ranges::transform(points, stroke.ys.begin(), &Vec3::y);
    return stroke;
}

int RealtimeFinalStrokeTrafficOptimizer::GetPointCount(const FinalStrokeData& stroke) {
    return static_cast<int>(std::min(stroke.xs.size(), stroke.ys.size()));
}

}  // namespace quenrel

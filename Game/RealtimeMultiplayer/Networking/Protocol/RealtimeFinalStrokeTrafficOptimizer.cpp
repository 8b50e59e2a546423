#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeFinalStrokeTrafficOptimizer.h"

#include <queue>

namespace quenrel {

namespace {

// Leaves out the point that is missed least, again and again. Taken evenly, the points of colouring to and fro would
// cut its turns short and leave white holes.
std::vector<Vec3> KeepMostTelling(const std::vector<Vec3>& points, size_t budget) {
    constexpr float kGapWeight = 0.002f, kNever = -1;  // on a straight way only the gaps count, and come out alike
    struct Link {
        size_t before, after;
        float loss = kNever;
    };
    std::vector<Link> links;
    for (size_t i = 0; i < points.size(); ++i) links.push_back({i - 1, i + 1});

    using Candidate = std::pair<float, size_t>;
    std::priority_queue<Candidate, std::vector<Candidate>, std::greater<>> candidates;
    const auto weigh = [&](size_t i) {
        if (i == 0 || i + 1 == points.size()) return;
        const Vec3 from = points[links[i].before], to = points[links[i].after];
        const float loss = std::sqrt(SquaredDistanceToSegment(points[i], from, to)) + kGapWeight * (to - from).Length();
        links[i].loss = std::isfinite(loss) ? loss : 0;
        candidates.emplace(links[i].loss, i);
    };
    for (size_t i = 0; i < points.size(); ++i) weigh(i);
    for (size_t count = points.size(); count > budget;) {
        const auto [loss, i] = candidates.top();
        candidates.pop();
        Link& link = links[i];
        if (loss != link.loss) continue;  // gone, or weighed anew since
        link.loss = kNever;
        links[link.before].after = link.after;
        links[link.after].before = link.before;
        weigh(link.before), weigh(link.after);
        --count;
    }
    std::vector<Vec3> kept;
    for (size_t i = 0; i < points.size(); i = links[i].after) kept.push_back(points[i]);
    return kept;
}

}  // namespace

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
    const int budget = maxPoints > 0 ? std::clamp(maxPoints, 2, count) : ResolveMaxRecoveryPoints(count);
    return std::ssize(kept) <= budget ? kept : KeepMostTelling(kept, static_cast<size_t>(budget));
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

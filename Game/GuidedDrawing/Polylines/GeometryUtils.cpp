/*
 * Makes polylines denser, smoother, evenly spaced or thinner. The functions share no state; those
 * that return a polyline build a new one, while FilterByMinDistance works in place. AdjustPoints,
 * InterpolateCatmull and ResampleUniform check how many points would come out and hand back a copy
 * of the input if there are too many.
 */
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

#include "Game/DrawScripts/Drawers/CatmullRomJob.h"

namespace quenrel {

namespace {

std::vector<Vec3> Unchanged(std::span<const Vec3> points) { return {points.begin(), points.end()}; }

}  // namespace

std::vector<Vec3> GeometryUtils::AdjustPoints(std::span<const Vec3> input, float maxDist, size_t mostPoints) {
    if (input.size() < 2) return Unchanged(input);
    std::vector<Vec3> output{input[0]};
    for (size_t i = 1; i < input.size(); ++i) {
        // A stretch of 1.2 with maxDist 0.5 gives ceil(2.4) = 3 pieces, so two points go between.
        // A repeated point gives 0 pieces and is still copied after the loop.
        const float pieces = std::ceil(Distance(input[i - 1], input[i]) / maxDist);
        // Negated so that NaN, which fails the comparison, also leaves here, as does an infinite
        // count, before the loop below could run on it.
        if (!(static_cast<float>(output.size()) + pieces <= static_cast<float>(mostPoints))) return Unchanged(input);
        for (float j = 1; j < pieces; ++j) output.push_back(Lerp(input[i - 1], input[i], j / pieces));
        output.push_back(input[i]);
    }
    return output;
}

Vec3 GeometryUtils::CatmullRom(Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, float t) {
    // The factors of t, t² and t³, each doubled; the t / 2 below halves them. At t = 0 only p1 is
    // left, and at t = 1 the three add up to 2 * (p2 - p1), which gives p2.
    const Vec3 linear = p2 - p0, square = p0 * 2 - p1 * 5 + p2 * 4 - p3, cubic = p1 * 3 - p0 - p2 * 3 + p3;
    return p1 + (linear + (square + cubic * t) * t) * (t / 2);
}

std::vector<Vec3> GeometryUtils::InterpolateCatmull(std::span<const Vec3> pts, int sub) {
    if (pts.size() < 2) return Unchanged(pts);
    const size_t pieces = static_cast<size_t>(std::max(sub, 1)), last = pts.size() - 1;
    if (last * (pieces + 1) > kMostPoints) return Unchanged(pts);
    std::vector<Vec3> output;
    output.reserve(last * (pieces + 1));
    for (size_t i = 0; i < last; ++i) {
        // The first and last stretch lack an outer neighbour, so the end point stands in for it.
        const Vec3 before = pts[i > 0 ? i - 1 : 0], after = pts[std::min(i + 2, last)];
        for (size_t j = 0; j < pieces; ++j) {
            const float t = static_cast<float>(j) / static_cast<float>(pieces);
            output.push_back(CatmullRom(before, pts[i], pts[i + 1], after, t));
        }
        // The end is copied rather than computed, so it is exact. The next stretch begins with the
        // same point at t = 0, hence pieces + 1 points a stretch.
        output.push_back(pts[i + 1]);
    }
    return output;
}

std::vector<Vec3> GeometryUtils::RoundBends(std::span<const Vec3> pts) {
    constexpr float kCorner = 0.99f, kStep = 0.05f;
    constexpr int kMostPieces = 16;                           // from one point to the next
    constexpr float kUnseen = 0.0005f, kFarthestOff = 0.02f;  // the straight way
    if (pts.size() < 3) return Unchanged(pts);
    std::vector<Vec2> flat;
    for (const Vec3 point : pts) flat.push_back(point.XY());
    // Nearly the angle, and 1 at 60 degrees and where two points are one.
    const auto turnAt = [&](size_t i) {
        return Distance((flat[i] - flat[i - 1]).Normalized(), (flat[i + 1] - flat[i]).Normalized());
    };
    const auto curvatureAt = [&](size_t i) {
        // The turn divided by the mean length of both stretches. On a circle of radius 1 with a
        // point every 0.25 radians all three are about 0.249, which gives 1.
        return 2 * turnAt(i) / (Distance(flat[i - 1], flat[i]) + Distance(flat[i], flat[i + 1]));
    };

    std::vector<Vec3> output{pts[0]};
    for (size_t start = 0, end = 1; end < flat.size(); ++end) {
        // Goes on collecting until a corner or the last point. Each run between corners is then
        // curved by itself, so no curve reaches across a corner.
        if (end + 1 < flat.size() && turnAt(end) < kCorner) continue;
        output.pop_back();  // the bend begins with it
        const std::span bend = std::span(flat).subspan(start, end - start + 1);
        for (size_t i = start; i < end; ++i) {
            // An arc would be so far off the straight way. If that is too far, there was a straight line between bends.
            const float curvature = std::max(i > start ? curvatureAt(i) : 0, i + 1 < end ? curvatureAt(i + 1) : 0);
            const float off = curvature * (flat[i + 1] - flat[i]).LengthSquared() / 8;
            // Beyond the limit the bulge shrinks faster than it would grow: with curvature 1 a
            // stretch of 0.4 is 0.02 off and keeps its full curve, while one of 0.8 is 0.08 off,
            // gets a share of 1/16 and ends up only 0.005 off.
            const float share = off > kFarthestOff ? std::pow(kFarthestOff / off, 2.0f) : 1;
            SampleCatmullRom(bend, i - start, kStep, kMostPieces, [&](Vec2 p, bool isKept) {
                const Vec2 straight = NearestOnSegment(p, flat[i], flat[i + 1]);
                if (!isKept) p = Lerp(straight, p, share);
                if (isKept || Distance(p, straight) > kUnseen) output.emplace_back(p, pts[0].z);
            });
        }
        start = end;
    }
    return output;
}

std::vector<Vec3> GeometryUtils::ResampleUniform(std::span<const Vec3> pts, float step) {
    if (pts.size() < 2) return Unchanged(pts);
    // Comes before the division, so a step of 0 or less can't make the count infinite or negative.
    step = std::max(1e-5f, step);
    float total = 0;
    for (size_t i = 1; i < pts.size(); ++i) total += Distance(pts[i - 1], pts[i]);
    if (!(total / step <= kMostPoints)) return Unchanged(pts);

    std::vector<Vec3> output{pts.front()};
    size_t end = 1;  // of the stretch on which the last point lay
    float walked = 0, length = Distance(pts[0], pts[1]);
    // The rounded count sets the number of inner points, so the last stretch may be shorter or
    // longer than a step: length 1 with step 0.4 gives 2 steps, a point at 0.4 and a last stretch
    // of 0.6.
    for (int j = 1, steps = RoundHalfEven(total / step); j < steps; ++j) {
        const float target = step * static_cast<float>(j);
        // Targets only grow, so the walk never has to go back and passes over each stretch once.
        while (walked + length < target && end + 1 < pts.size()) {
            walked += length;
            ++end;
            length = Distance(pts[end - 1], pts[end]);
        }
        output.push_back(Lerp(pts[end - 1], pts[end], length > 1e-6f ? Clamp01((target - walked) / length) : 0));
    }
    output.push_back(pts.back());
    return output;
}

void GeometryUtils::FilterByMinDistance(std::vector<Vec3>& points, float minDist) {
    if (points.size() < 2) return;
    const Vec3 last = points.back();
    size_t kept = 1;
    for (size_t i = 1; i < points.size(); ++i) {
        // Measured from the last kept point, not the previous one, so that many tiny steps add up
        // until one is kept.
        if ((points[i] - points[kept - 1]).LengthSquared() >= minDist * minDist) points[kept++] = points[i];
    }
    points.resize(kept);
    // The end returns if it was dropped, even when it lies closer than minDist to the point before
    // it.
    if ((last - points.back()).LengthSquared() >= 1e-10f) points.push_back(last);
}

}  // namespace quenrel

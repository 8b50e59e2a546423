/*
 * Thins a polyline in place, using one flag for each point. Repeated points go first; then one
 * pass flags points by the angle between their neighbouring stretches, and a second, a
 * Douglas-Peucker split, flags those too far from the straight way. Whatever has no flag by then
 * is dropped, and the rest keep their order.
 */
#include "Game/GuidedDrawing/Polylines/PolySimplifier.h"

#include <algorithm>

namespace quenrel {

void PolySimplifier::RemoveNearDuplicates(std::vector<Vec3>& pts, double eps2) {
    if (pts.size() < 2) return;
    size_t kept = 1;
    for (size_t i = 1; i < pts.size(); ++i) {
        if ((pts[i] - pts[kept - 1]).LengthSquared() > eps2) pts[kept++] = pts[i];
    }
    pts.resize(kept);
}

void PolySimplifier::SimplifyWithCorners(std::vector<Vec3>& pts, float tolerance, float lineWidth, int pad,
                                         float acuteDeg, float reverseDeg, float minSegMul) {
    if (pts.size() < 3) return;
    RemoveNearDuplicates(pts, 1e-12);
    const int n = static_cast<int>(pts.size());
    // Removing repeats can leave one or two points, and then there is nothing between the ends to
    // judge.
    if (n < 3) return;

    // Hundreds of strokes are simplified for one save, on several workers: each keeps its own flags.
    enum : char { kDropped, kCorner, kKept };
    thread_local std::vector<char> flags;
    thread_local std::vector<std::pair<int, int>> ranges;
    // The buffers keep their memory from call to call, so the old flags have to be overwritten
    // here.
    flags.assign(pts.size(), kDropped);

    const float cosAcute = std::cos(acuteDeg * kDegToRad);
    const float cosReverse = std::cos(reverseDeg * kDegToRad);
    const float longArm = std::max(minSegMul, 1e-4f) * lineWidth;
    for (int j = 1; j < n - 1; ++j) {
        const Vec3 u = pts[j - 1] - pts[j];
        const Vec3 v = pts[j + 1] - pts[j];
        const float uu = u.LengthSquared(), vv = v.LengthSquared();
        if (uu < 1e-12f || vv < 1e-12f) continue;
        const float cosine = Dot(u, v) / std::sqrt(uu * vv);  // -1 on a straight run, 1 where it folds back
        const bool hasLongArm = uu > longArm * longArm || vv > longArm * longArm;
        if (cosine >= cosAcute && !(cosine < cosReverse && hasLongArm)) continue;
        const int reach = std::max(pad, 0);
        // Clamped to the inner points, 1 to n - 2, so a large pad can't write outside the flags.
        std::fill(flags.begin() + std::max(j - reach, 1), flags.begin() + std::min(j + reach, n - 2) + 1, kCorner);
    }

    // The floor makes any tolerance below about 0.0007 act like that one.
    const float tolerance2 = std::max(tolerance * tolerance, 5e-7f);
    flags.front() = flags.back() = kKept;
    ranges.assign(1, {0, n - 1});
    while (!ranges.empty()) {
        const auto [first, last] = ranges.back();
        ranges.pop_back();
        // Ends in one place give no line to measure from, so such a range isn't split. For a
        // closed loop this is the whole stroke: only its ends and the points flagged above stay.
        if ((pts[last] - pts[first]).LengthSquared() < 1e-16f) continue;
        int farthest = -1;
        float distance2 = 0;
        for (int j = first + 1; j < last; ++j) {
            // Points flagged earlier don't split a range; the others are still measured against
            // the line between its ends.
            if (flags[j] != kDropped) continue;
            const float d2 = SquaredDistanceToSegment(pts[j], pts[first], pts[last]);
            if (d2 > distance2) {
                distance2 = d2;
                farthest = j;
            }
        }
        if (farthest < 0 || distance2 <= tolerance2) continue;
        flags[farthest] = kKept;
        // The farthest point lies strictly inside, so both parts are shorter and the loop ends. A
        // list of ranges instead of recursion keeps long strokes off the call stack.
        ranges.emplace_back(first, farthest);
        ranges.emplace_back(farthest, last);
    }

    size_t kept = 0;
    for (size_t i = 0; i < flags.size(); ++i) {
        if (flags[i] != kDropped) pts[kept++] = pts[i];
    }
    pts.resize(kept);
}

}  // namespace quenrel

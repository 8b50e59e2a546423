#include "Game/Multiplayer/Timeline/ReplayPoints.h"

#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"

namespace quenrel {

namespace {

using enum PerformanceLevel;
using Points = std::vector<Vec3>;

constexpr float kMinAdaptiveDist = 0.05f, kMaxAdaptiveDist = 0.15f;  // for thin and for thick strokes
constexpr float kMaxPointDistance = 0.1f;
constexpr int kSmoothingFactor = 3;
constexpr float kPostMinDistance = 0.005f;
constexpr float kMostAddedPoints = 10'000;  // of one stroke, however far its points lie apart

// --- how much care a stroke gets ------------------------------------------------------------------------------------

bool ShouldAdjustPoints(const LineDataForSave& stroke, PerformanceLevel level) {
    const size_t count = stroke.Points.size();
    if (level == Low) return count < 80;
    if (!IsRenderedAsStampLine(stroke.LineType, level)) return level != Medium || count < 140;
    return level == Medium ? !LineDrawnTypeUtility::IsHeavyStampLineType(stroke.LineType) && count < 70 : count < 120;
}

bool ShouldInterpolatePoints(const LineDataForSave& stroke, PerformanceLevel level) {
    if (IsRenderedAsStampLine(stroke.LineType, level)) return false;
    if (level >= High) return true;
    return stroke.LineType != LineDrawnType::Fill && stroke.Points.size() < (level == Low ? 60u : 120u);
}

float GetAdaptiveMaxPointDistanceForReplay(const LineDataForSave& stroke, PerformanceLevel level) {
    const float distance = Lerp(kMinAdaptiveDist, kMaxAdaptiveDist, Clamp01((stroke.LineWidth - 0.07f) / 0.23f));
    return std::min(distance * (level == Low ? 1.15f : level == Medium ? 1.05f : 1), kMaxPointDistance);
}

int GetReplaySmoothingForLine(const LineDataForSave& stroke, PerformanceLevel level) {
    int pieces = kSmoothingFactor;
    if (stroke.LineType == LineDrawnType::Fill) --pieces;
    if (stroke.Points.size() >= 18) --pieces;
    pieces -= level == Low ? 2 : level == Medium ? 1 : 0;
    return std::max(pieces, 1);
}

float GetReplayPostFilterDistance(const LineDataForSave& stroke, PerformanceLevel level) {
    float distance = kPostMinDistance;
    if (stroke.LineType == LineDrawnType::Fill) distance *= 0.8f;
    if (IsRenderedAsStampLine(stroke.LineType, level)) {
        distance *= 1.35f;
        if (LineDrawnTypeUtility::IsHeavyStampLineType(stroke.LineType)) {
            distance *= level == Medium ? 1.75f : level == High ? 1.35f : 1;
        }
    }
    return distance * (level == Low ? 1.35f : level == Medium ? 1.15f : 1);
}

}  // namespace

// --- the three passes, each over two points or more -----------------------------------------------------------------

Points AdjustPoints(const Points& points, float maxDist) {
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += Distance(points[i - 1], points[i]);
    maxDist = std::max(maxDist, length / kMostAddedPoints);

    Points dense{points.front()};
    for (size_t i = 1; i < points.size(); ++i) {
        const float pieces = std::ceil(Distance(points[i - 1], points[i]) / maxDist);
        for (float j = 1; j < pieces; ++j) dense.push_back(Lerp(points[i - 1], points[i], j / pieces));
        dense.push_back(points[i]);
    }
    return dense;
}

static Points InterpolateLinePoints(const Points& points, int pieces) {
    const size_t last = points.size() - 1;
    Points smooth{points.front()};
    smooth.reserve(1 + last * static_cast<size_t>(pieces));
    for (size_t i = 0; i < last; ++i) {
        const Vec3 before = points[i > 0 ? i - 1 : 0], after = points[std::min(i + 2, last)];
        for (int j = 1; j < pieces; ++j) {
            const float t = static_cast<float>(j) / static_cast<float>(pieces);
            smooth.push_back(GeometryUtils::CatmullRom(before, points[i], points[i + 1], after, t));
        }
        smooth.push_back(points[i + 1]);
    }
    return smooth;
}

Points FilterByMinDistance(const Points& points, float minDist) {
    Points kept{points.front()};
    for (const Vec3 point : points) {
        if ((point - kept.back()).LengthSquared() >= minDist * minDist) kept.push_back(point);
    }
    if ((points.back() - kept.back()).LengthSquared() > 1e-10f) kept.push_back(points.back());
    return kept;
}

bool IsRenderedAsStampLine(LineDrawnType type, PerformanceLevel level) {
    return level != Low && LineDrawnTypeUtility::IsStamp(type);
}

Points ReplayPointsOf(const LineDataForSave& stroke, PerformanceLevel level) {
    Points points = stroke.Points;
    if (points.size() >= 2) {
        if (ShouldAdjustPoints(stroke, level)) {
            points = AdjustPoints(points, GetAdaptiveMaxPointDistanceForReplay(stroke, level));
        }
        if (ShouldInterpolatePoints(stroke, level)) {
            points = InterpolateLinePoints(points, GetReplaySmoothingForLine(stroke, level));
        }
        points = FilterByMinDistance(points, GetReplayPostFilterDistance(stroke, level));
    }
    if (points.size() == 1) points.push_back(points.front());  // a dot
    return points;
}

}  // namespace quenrel

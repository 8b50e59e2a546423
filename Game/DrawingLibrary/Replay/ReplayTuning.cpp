/*
 * Derives from the device's performance level and the saved stroke how many points a replay works
 * with and how costly its rebuilds count. GetSmoothedPoints is the pipeline: it densifies short
 * strokes, smooths them, then thins the result, with GetReplaySmoothSubdivs and
 * GetReplayPostMinDist supplying the amounts. Nothing is kept between calls, so a changed level
 * takes effect at the next one.
 */
#include "Game/DrawingLibrary/Replay/ReplayTuning.h"

#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

struct Budget {
    float maxPointDist;
    size_t densifiedBelow;  // saved points
    int smoothSubdivs;
    float minPointDist, heavyMinPointDistMul;
};

constexpr size_t kLongStroke = 24, kLongStampStroke = 80;  // saved points

Budget BudgetOfDevice() {
    // The braces fill Budget by position, so its fields can't be reordered without these rows.
    switch (DevicePerformanceManager::ActiveLevel()) {
        case PerformanceLevel::Low:
            return {0.12f, 80, 1, 0.0075f, 2.25f};
        case PerformanceLevel::Medium:
            return {0.11f, 160, 2, 0.006f, 1.75f};
        case PerformanceLevel::High:
            return {0.1f, 160, 3, 0.005f, 1.35f};
        default:
            return {0.1f, 160, 3, 0.005f, 1};
    }
}

bool IsFill(const LineDataForSave& src) { return src.LineType == LineDrawnType::Fill; }
bool IsStampLine(const LineDataForSave& src) { return LineDrawnTypeUtility::IsStamp(src.LineType); }
// In the sketchbook the highlighter counts as heavy too.
bool IsHeavyStampLine(const LineDataForSave& src) {
    return LineDrawnTypeUtility::IsHeavyStampLineType(src.LineType) || src.LineType == LineDrawnType::StampHighlighter;
}

}  // namespace

int ReplayTuning::GetReplaySmoothSubdivs(const LineDataForSave& src) {
    // A true condition counts as 1: at High, a stamp line of 30 saved points gets 3 - 2 = 1. The
    // count is taken before any points are added.
    const int fewer = IsFill(src) + IsStampLine(src) + (src.Points.size() >= kLongStroke);
    return std::max(BudgetOfDevice().smoothSubdivs - fewer, 1);
}

float ReplayTuning::GetReplayPostMinDist(const LineDataForSave& src) {
    const Budget budget = BudgetOfDevice();
    float distance = budget.minPointDist;
    if (IsFill(src)) distance *= 0.85f;
    if (IsStampLine(src)) distance *= 1.35f;
    // The factors multiply: a line that is both a stamp and heavy ends at 0.006 * 1.35 * 1.75 =
    // 0.014175 at Medium.
    if (IsHeavyStampLine(src)) distance *= budget.heavyMinPointDistMul;
    return distance;
}

std::vector<Vec3> ReplayTuning::GetSmoothedPoints(const LineDataForSave& src) {
    const Budget budget = BudgetOfDevice();
    const bool densifies = src.Points.size() < (IsStampLine(src) ? kLongStampStroke : budget.densifiedBelow);
    std::vector<Vec3> points = densifies ? GeometryUtils::AdjustPoints(src.Points, budget.maxPointDist) : src.Points;
    if (const int sub = GetReplaySmoothSubdivs(src); sub > 1) points = GeometryUtils::InterpolateCatmull(points, sub);
    GeometryUtils::FilterByMinDistance(points, GetReplayPostMinDist(src));
    // This has to follow the filter, which can leave a single point.
    if (points.size() == 1) points.push_back(points[0]);
    return points;
}

RebuildThrottle::Cost ReplayTuning::GetRebuildCost(const LineDataForSave& src) {
    if (!IsStampLine(src)) return RebuildThrottle::Cost::Ribbon;
    return IsHeavyStampLine(src) ? RebuildThrottle::Cost::HeavyStamps : RebuildThrottle::Cost::Stamps;
}

}  // namespace quenrel

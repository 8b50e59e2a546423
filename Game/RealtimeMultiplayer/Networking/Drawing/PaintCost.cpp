#include "Game/RealtimeMultiplayer/Networking/Drawing/PaintCost.h"

#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Brushes/RealtimeBrushNetworkUtility.h"
#include "Game/DrawScripts/Meshes/StampAdaptiveQualityProfile.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

namespace {

constexpr double kSmallestStamp = 0.02;  // square units: to set up a tiny one costs as much as to paint this
// See-through ink is put together on a sheet of its own, and dries there. A brush may have two layers of it.
constexpr double kSheet = 7.5;
constexpr double kLayer = 15;  // however small it is, the device has to change to that sheet and back

double CostOf(LineDrawnType brush, double width, float alpha, size_t count, auto pointAt) {
    const bool isStamp = LineDrawnTypeUtility::IsStamp(brush);
    if (count == 0 || (!isStamp && alpha >= 1)) return 0;
    Bounds box = Bounds::Around(pointAt(0), {});
    double length = 0;
    for (size_t i = 1; i < count; ++i) {
        length += Distance(pointAt(i - 1), pointAt(i));
        box.Add(pointAt(i));
    }
    const Vec3 size = box.Size();
    const double sheet = kLayer + kSheet * (size.x + width) * (size.y + width);
    if (!isStamp) return sheet;
    // As a strong device has them.
    const auto& profile = StampAdaptiveQualityProfile::Resolve(brush, StampMeshBuildQuality::Final);
    const double stamps = std::min(length / (width * profile.minSpacingWidthMul) + 1, 1.0 * profile.maxStamps);
    return stamps * std::max(width * width, kSmallestStamp) + sheet;
}

}  // namespace

double PaintCostOf(const FinalStrokeData& stroke) {
    return CostOf(RealtimeBrushNetworkUtility::ResolveNetworkLineType(stroke.lineType, stroke.sortingLayer),
                  std::clamp(stroke.lineWidth, 0.001f, kWidestBrush) * kInkWidthMul, stroke.a > 0 ? stroke.a : 1,
                  std::min(stroke.xs.size(), stroke.ys.size()),
                  [&](size_t i) { return Vec3(stroke.xs[i], stroke.ys[i]); });
}

double PaintCostOf(const LineDataForSave& stroke) {
    return CostOf(stroke.LineType, stroke.LineWidth, stroke.LineColor.a, stroke.Points.size(),
                  [&](size_t i) { return stroke.Points[i]; });
}

void MakePlain(LineDataForSave& stroke) {
    stroke.LineType = RealtimeBrushNetworkUtility::ResolveFromSortingLayer(stroke.SortingLayerName);
    stroke.LineColor.a = 1;
}

}  // namespace quenrel

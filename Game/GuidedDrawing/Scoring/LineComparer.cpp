/*
 * Measures strokes against splines by distance, in both directions. The splines are sampled into
 * polylines in world space and the strokes give their points; each side goes into a spatial index
 * in which the points of the other are looked up. Coverage comes from reference points near a
 * stroke, error from stroke points near no line. The moderation check does the second half of this
 * for a single stroke, with a distance and a share that the caller chooses.
 */
#include "Game/GuidedDrawing/Scoring/LineComparer.h"

#include "Engine/Base/Log.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"
#include "Game/GuidedDrawing/Hints/SplineContainer.h"
#include "Game/GuidedDrawing/Scoring/MultiPolylineSpatialIndex.h"

namespace quenrel {

namespace {

constexpr int kPointsPerKnot = 10;
constexpr float kBaseDistanceThreshold = 0.075f;
constexpr float kLineWidthFactor = 0.5f;

using Polylines = std::vector<std::vector<Vec2>>;

Polylines GetReferencePolylines(const ILineReferenceSource& source) {
    Polylines polylines;
    const SplineContainer* container = source.GetReferenceSplines();
    if (!container) return polylines;
    const Mat4 toWorld = source.LocalToWorldMatrix();
    for (const Spline& spline : container->splines) {
        const int knots = static_cast<int>(spline.Knots().size());
        if (knots == 0) continue;
        // Three knots give 20 intervals and so 21 points, both ends included. A lone knot would
        // give 0 intervals and a division by zero below, hence the least of 2.
        const int intervals = std::max(kPointsPerKnot * (knots - 1), 2);
        std::vector<Vec2>& polyline = polylines.emplace_back();
        for (int i = 0; i <= intervals; ++i) {
            polyline.push_back(toWorld.Point(spline.At(static_cast<float>(i) / static_cast<float>(intervals))).XY());
        }
    }
    return polylines;
}

// Wide strokes may be farther off: what counts is whether their ink reaches the line.
float DistanceThreshold(const std::vector<std::shared_ptr<DrawnLine>>& lines) {
    float widths = 0;
    for (const auto& line : lines) widths += line->Width();
    // A lone stroke of width 0.1 may be 0.075 + 0.05 = 0.125 off. All strokes share the mean
    // width. An empty list would divide by zero, so Calculate returns before it gets here.
    return kBaseDistanceThreshold + kLineWidthFactor * widths / static_cast<float>(lines.size());
}

template <class Points>
float CoveredShare(const Points& points, const MultiPolylineSpatialIndex& index) {
    const auto covered = std::count_if(points.begin(), points.end(), [&](Vec2 p) { return index.IsPointCovered(p); });
    return static_cast<float>(covered) / static_cast<float>(points.size());
}

}  // namespace

SimilarityMetrics LineComparer::Calculate(const std::vector<std::shared_ptr<DrawnLine>>& drawnLines,
                                          IHintReferenceSource* referenceSource) {
    const auto* source = dynamic_cast<ILineReferenceSource*>(referenceSource);
    if (!source) {
        LogError("LineComparer: referenceSource must implement ILineReferenceSource.");
        return {};
    }
    const Polylines reference = GetReferencePolylines(*source);
    if (reference.empty() || drawnLines.empty()) return {};

    const float threshold = DistanceThreshold(drawnLines);
    MultiPolylineSpatialIndex strokes(threshold);
    std::vector<Vec2> strokePoints;
    for (const auto& line : drawnLines) {
        const std::span<const Vec2> points = _sampler.GetLinePoints2D(*line);
        strokes.Add(points);
        strokePoints.insert(strokePoints.end(), points.begin(), points.end());
    }
    // Strokes without a single point would make the share below 0 / 0.
    if (strokePoints.empty()) return {};

    MultiPolylineSpatialIndex lines(threshold);
    float coverage = 0;
    for (const std::vector<Vec2>& polyline : reference) {
        lines.Add(polyline);
        coverage += CoveredShare(polyline, strokes);
    }
    // Coverage is averaged over the lines, but error is pooled over the points of all strokes: one
    // of 30 points weighs three times as much as one of 10.
    return {coverage / static_cast<float>(reference.size()), 1 - CoveredShare(strokePoints, lines)};
}

bool LineComparer::IsLineAcceptableByPoints(const DrawnLine& line, IHintReferenceSource* referenceSource,
                                            int minPointCount, float distanceThreshold, float coverageFractionNeeded) {
    const auto* source = dynamic_cast<ILineReferenceSource*>(referenceSource);
    // What cannot be judged is let through, and that includes a reference that has no lines to
    // give.
    if (!source || line.PointCount() == 0 || line.PointCount() < minPointCount) return true;
    const Polylines reference = GetReferencePolylines(*source);
    if (reference.empty()) return true;
    MultiPolylineSpatialIndex lines(distanceThreshold);
    for (const std::vector<Vec2>& polyline : reference) lines.Add(polyline);
    return CoveredShare(_sampler.GetLinePoints2D(line), lines) >= coverageFractionNeeded;
}

}  // namespace quenrel

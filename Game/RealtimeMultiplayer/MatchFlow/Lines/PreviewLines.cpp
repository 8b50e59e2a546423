/*
 * Builds stored strokes anew as mesh lines for pictures. Both entry points use the same Build and
 * differ in the node that the lines hang from and in the function that chooses a stroke's points.
 * The preview follows the device's level and thins stamps in their own way, while the sketchbook
 * takes the finest row for every stroke. The preview's node destroys itself at its next late
 * update, so its picture has to be taken before that.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PreviewLines.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

// One row of kFineness. The device's level is the index, so there has to be a row for each level,
// and the finest has to stay last for FinestPoints.
struct Fineness {
    float longestSegment;
    int subdivisions;
    float ribbonDistance, heavyStampDistance, stampDistance;  // that points keep from each other
};
// By the device's level.
constexpr Fineness kFineness[] = {{0.14f, 0, 0.01f, 0.02f, 0.012f},
                                  {0.12f, 2, 0.0075f, 0.015f, 0.01f},
                                  {0.1f, 3, 0.005f, 0.01f, 0.0075f},
                                  {0.1f, 3, 0.005f, 0.0075f, 0.005f}};

std::vector<Vec3> Thinned(std::vector<Vec3> points, float distance) {
    GeometryUtils::FilterByMinDistance(points, distance);
    // A tap may leave a single point, which is doubled to give the line a start and an end. An
    // empty stroke stays empty.
    if (points.size() == 1) points.push_back(points[0]);
    return points;
}

std::vector<Vec3> Smoothed(const LineDataForSave& stroke, const Fineness& fineness) {
    std::vector<Vec3> points = GeometryUtils::AdjustPoints(stroke.Points, fineness.longestSegment);
    // With 0 subdivisions, as at the lowest level, the curve is left out. Thinning comes last so
    // that it also reaches the points added here.
    if (fineness.subdivisions > 0) points = GeometryUtils::InterpolateCatmull(points, fineness.subdivisions);
    return Thinned(std::move(points), fineness.ribbonDistance);
}

// Stamps aren't told apart here: they are smoothed too and keep the ribbon's distance of 0.005.
std::vector<Vec3> FinestPoints(const LineDataForSave& stroke) { return Smoothed(stroke, *std::rbegin(kFineness)); }

std::vector<Vec3> PreviewPoints(const LineDataForSave& stroke) {
    const Fineness& fineness = kFineness[static_cast<size_t>(DevicePerformanceManager::ActiveLevel())];
    if (LineDrawnTypeUtility::IsStamp(stroke.LineType)) {
        const bool isHeavy = LineDrawnTypeUtility::IsHeavyStampLineType(stroke.LineType);
        return Thinned(stroke.Points, isHeavy ? fineness.heavyStampDistance : fineness.stampDistance);
    }
    return Smoothed(stroke, fineness);
}

// The result can be shorter than the input, since deleted strokes and those that the factory makes
// no line for are left out. Its indices therefore don't match those of the strokes.
std::vector<std::shared_ptr<DrawnLine>> Build(std::span<const LineDataForSave> strokes,
                                              const ReplayLineFactory& factory, Node& parent,
                                              std::vector<Vec3> (*pointsOf)(const LineDataForSave&)) {
    std::vector<std::shared_ptr<DrawnLine>> lines;
    for (const LineDataForSave& stroke : strokes) {
        if (stroke.IsDeleted) continue;
        const auto line = factory.CreateEmpty(stroke, ReplayRendererType::LineMeshRenderer, &parent);
        if (!line) continue;
        line->SetPositions(pointsOf(stroke));
        // The mesh is built at once, after the points are set, because a preview's node doesn't
        // live long enough to wait for a later update.
        line->RebuildIfNeeded();
        ReplayLineAnimationBinder::Attach(stroke.AnimationType, *line);
        lines.push_back(DrawnLine::FromLineMeshRenderer(line->TryGetLineMeshRenderer()));
    }
    return lines;
}

// Its strokes would show beside those on the page if they were still there when that is painted.
struct ForOneFrame : Component {
    void OnLateUpdate() override { GetNode().Destroy(); }
};

}  // namespace

std::vector<std::shared_ptr<DrawnLine>> BuildLinesForPreview(std::span<const LineDataForSave> strokes,
                                                             const ReplayLineFactory& factory,
                                                             const std::string& name) {
    // Without strokes no node is made.
    if (strokes.empty()) return {};
    Node& root = Node::Create(name);
    root.Add<ForOneFrame>();
    return Build(strokes, factory, root, PreviewPoints);
}

std::vector<std::shared_ptr<DrawnLine>> BuildLinesForSketchbook(std::span<const LineDataForSave> strokes,
                                                                const ReplayLineFactory& factory, Node& parent) {
    return Build(strokes, factory, parent, FinestPoints);
}

}  // namespace quenrel

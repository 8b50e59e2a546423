#include "Game/RealtimeMultiplayer/MatchFlow/Lines/PreviewLines.h"

#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/GuidedDrawing/Polylines/GeometryUtils.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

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

std::vector<Vec3> Thinned(const std::vector<Vec3>& points, float distance) {
    std::vector<Vec3> kept;
    for (const Vec3 point : points) {
        if (kept.empty() || Distance(point, kept.back()) >= distance) kept.push_back(point);
    }
    if (!kept.empty() && (kept.size() == 1 || Distance(points.back(), kept.back()) > 1e-5f)) {
        kept.push_back(points.back());
    }
    return kept;
}

std::vector<Vec3> PreviewPoints(const LineDataForSave& stroke) {
    const Fineness& fineness = kFineness[static_cast<size_t>(DevicePerformanceManager::ActiveLevel())];
    if (LineDrawnTypeUtility::IsStamp(stroke.LineType)) {
        const bool isHeavy = RealtimeLineMeshDrawer::IsHeavyStampLineType(stroke.LineType);
        return Thinned(stroke.Points, isHeavy ? fineness.heavyStampDistance : fineness.stampDistance);
    }
    std::vector<Vec3> points = GeometryUtils::AdjustPoints(stroke.Points, fineness.longestSegment);
    if (fineness.subdivisions > 0) points = GeometryUtils::InterpolateCatmull(points, fineness.subdivisions);
    return Thinned(points, fineness.ribbonDistance);
}

// Its strokes would show beside those on the page if they were still there when that is painted.
struct ForOneFrame : Component {
    void OnLateUpdate() override { GetNode().Destroy(); }
};

}  // namespace

std::vector<std::shared_ptr<DrawnLine>> BuildLinesForPreview(std::span<const LineDataForSave> strokes,
                                                             const ReplayLineFactory& factory,
                                                             const std::string& name) {
    std::vector<std::shared_ptr<DrawnLine>> lines;
    if (strokes.empty()) return lines;
    Node& root = Node::Create(name);
    root.Add<ForOneFrame>();
    for (const LineDataForSave& stroke : strokes) {
        const auto line = factory.CreateEmpty(stroke, ReplayRendererType::LineMeshRenderer, &root);
        if (!line) continue;
        line->SetPositions(PreviewPoints(stroke));
        line->RebuildIfNeeded();
        lines.push_back(DrawnLine::FromLineMeshRenderer(line->TryGetLineMeshRenderer()));
    }
    return lines;
}

}  // namespace quenrel

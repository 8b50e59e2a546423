#include "Game/DrawingLibrary/Saving/DrawingSnapshotService.h"

#include <tuple>

#include "Engine/Async/Workers.h"
#include "Engine/Base/Text.h"
#include "Game/DrawScripts/Brushes/HintRenderLayer.h"
#include "Game/DrawScripts/Brushes/LineRuntimeSettings.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/GuidedDrawing/Polylines/PolySimplifier.h"
#include "Game/GuidedDrawing/Session/LineSnapshot.h"
#include "Game/GuidedDrawing/Session/Step.h"

namespace quenrel {

namespace {

constexpr float kSmallestSize = 1e-4f;

float WidthOf(const DrawnLine& stroke, const LineRuntimeSettings& settings) {
    if (stroke.Width() > kSmallestSize) return stroke.Width();
    const bool isMesh = stroke.Source() == DrawnLine::SourceType::MeshStroke;
    return std::max(settings.lineWidth * (isMesh ? kInkWidthMul : 1), 0.001f);
}

std::string SortingLayerOf(const DrawnLine& stroke, const LineRuntimeSettings& settings) {
    if (!IsBlank(settings.sortingLayerName)) return settings.sortingLayerName;
    if (!IsBlank(stroke.SortingLayerName())) return stroke.SortingLayerName();
    return HintRenderLayerUtility::GetLegacySortingLayerName(settings.lineType);
}

// A tap that never moved. A closed line is none: its ends meet, but it has been somewhere.
bool IsOnePlace(std::span<const Vec3> points) {
    return std::all_of(points.begin(), points.end(),
                       [&](Vec3 point) { return (point - points.front()).LengthSquared() < 1e-10f; });
}

// False when there is nothing to keep.
bool TakeGeometry(const DrawnLine& stroke, LineSnapshot& snapshot) {
    if (const LineRenderer* line = stroke.AsEngineLine()) {
        snapshot.Points = line->Positions();
        return snapshot.Points.size() >= 2;
    }
    if (stroke.Source() == DrawnLine::SourceType::MeshStroke) {
        const std::span<const Vec3> points = stroke.Points();
        if (points.size() < 2 || IsOnePlace(points)) return false;
        snapshot.Points.assign(points.begin(), points.end());
        return true;
    }
    const auto [map, cells] = stroke.AsTileLine();
    if (!cells || cells->empty()) return false;
    snapshot.Kind = SavedLineKind::Tile;
    snapshot.Cells.reserve(cells->size());
    for (const Cell cell : *cells) snapshot.Cells.push_back({cell.x, cell.y, 0});
    const float cellWidth = map ? map->CellSize().x : 0;
    snapshot.CellSize = cellWidth > kSmallestSize ? cellWidth : snapshot.LineWidth;
    return true;
}

std::optional<LineSnapshot> MakeSnapshot(const LineData& line, int stepIndex) {
    if (!line.DrawnLine || !line.LineSettings) return std::nullopt;
    const DrawnLine& stroke = *line.DrawnLine;
    const LineRuntimeSettings& settings = *line.LineSettings;

    LineSnapshot snapshot;
    snapshot.LineType = settings.lineType;
    snapshot.LineWidth = WidthOf(stroke, settings);
    snapshot.LineColor = settings.lineColor.a > 0 ? settings.lineColor : settings.lineColor.WithAlpha(1);
    snapshot.SortingOrder = stroke.SortingOrder();
    snapshot.SortingLayerName = SortingLayerOf(stroke, settings);
    snapshot.StepIndex = stepIndex;
    snapshot.AnimationType = settings.animationType;
    snapshot.DurationMs = stroke.DurationMs;
    snapshot.PauseBeforeMs = stroke.PauseBeforeMs;
    snapshot.StartMs = stroke.StartMs > 0 ? stroke.StartMs : std::max(stroke.EndMs - stroke.DurationMs, 0);
    snapshot.EndMs = stroke.EndMs;
    snapshot.IsDeleted = line.DeletedBy != DeletionReason::None;
    snapshot.DeletedBy = line.DeletedBy;
    if (!TakeGeometry(stroke, snapshot)) return std::nullopt;
    return snapshot;
}

// Drops points closer together than half the stroke is wide, then those that lie on a straight line.
void SimplifyForSaving(std::vector<Vec3>& points, float width) {
    if (points.size() < 3) return;
    const float step = std::clamp(width * 0.5f, 0.003f, 0.09f);
    size_t kept = 1;
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        if (Distance(points[i], points[kept - 1]) >= step) points[kept++] = points[i];
    }
    points[kept++] = points.back();
    points.resize(kept);

    const auto simplify = [&](std::vector<Vec3>& part) {
        PolySimplifier::SimplifyWithCorners(part, step, width, 0, 100, 179, 2);
    };
    if (points.front() != points.back()) {
        simplify(points);
        return;
    }
    // A closed line has no straight way from its start to its end that its corners could stand out from: it goes there
    // and back.
    const auto farthest = std::max_element(points.begin(), points.end(), [&](Vec3 a, Vec3 b) {
        return (a - points.front()).LengthSquared() < (b - points.front()).LengthSquared();
    });
    std::vector<Vec3> back(farthest, points.end());
    points.erase(farthest + 1, points.end());
    simplify(points);
    simplify(back);
    points.insert(points.end(), back.begin() + 1, back.end());
}

float ToThreeDecimals(float value) { return static_cast<float>(std::round(value * 1000.0) / 1000.0); }

void Finish(LineDataForSave& line) {
    if (line.Kind == SavedLineKind::Tile) return;
    SimplifyForSaving(line.Points, line.LineWidth);
    for (Vec3& point : line.Points) {
        point = {ToThreeDecimals(point.x), ToThreeDecimals(point.y), ToThreeDecimals(point.z)};
    }
    line.CellSize = 0.2f;
}

}  // namespace

Task<DrawingData> DrawingSnapshotService::BuildSnapshotAsync(std::vector<Step*> steps, CancelToken ct) {
    ct.ThrowIfCancelled();
    DrawingData drawing;
    drawing.Lines.reserve(256);
    for (const Step* step : steps) {
        for (const std::vector<LineData>* lines : {&step->Lines, &step->DeletedLines}) {
            for (const LineData& line : *lines) {
                if (auto snapshot = MakeSnapshot(line, step->StepIndex)) drawing.Lines.push_back(std::move(*snapshot));
            }
        }
    }
    co_return co_await Background(
        [drawing = std::move(drawing), ct]() mutable {
            for (LineDataForSave& line : drawing.Lines) {
                ct.ThrowIfCancelled();
                Finish(line);
            }
            std::sort(drawing.Lines.begin(), drawing.Lines.end(), [](const auto& a, const auto& b) {
                return std::tie(a.StartMs, a.EndMs, a.SortingOrder) < std::tie(b.StartMs, b.EndMs, b.SortingOrder);
            });
            return std::move(drawing);
        },
        ct);
}

}  // namespace quenrel

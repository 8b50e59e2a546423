// One stroke of a saved drawing.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"
#include "Engine/Base/Math.h"
#include "Game/DrawScripts/Brushes/LineAnimationType.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"
#include "Game/DrawScripts/Strokes/DeletionReason.h"

namespace quenrel {

// A polyline of points, or the painted cells of a pixel drawing. The numbers are stored.
enum class SavedLineKind { LineRenderer = 0, Tile = 1 };

struct SavedCell {
    int x = 0, y = 0, z = 0;
    FIELDS(x, y, z)
    bool operator==(const SavedCell&) const = default;
};

struct LineDataForSave {
    SavedLineKind Kind = SavedLineKind::LineRenderer;
    std::vector<Vec3> Points;  // world units; polylines only
    float LineWidth = 0;       // as seen, which is 1.4 times the brush's width
    Color LineColor = kClear;
    LineDrawnType LineType = LineDrawnType::Sketch;
    int SortingOrder = 0;
    std::string SortingLayerName;
    int StepIndex = 0;
    LineAnimationType AnimationType = LineAnimationType::None;
    std::vector<SavedCell> Cells;  // pixel strokes only
    float CellSize = 0;
    // Milliseconds on the drawing's own clock.
    int DurationMs = 0;
    int PauseBeforeMs = 0;
    int StartMs = 0;
    int EndMs = 0;
    bool IsDeleted = false;  // removed while drawing, and kept for the record
    DeletionReason DeletedBy = DeletionReason::None;

    FIELDS(Kind, Points, LineWidth, LineColor, LineType, SortingOrder, SortingLayerName, StepIndex, AnimationType,
           Cells, CellSize, DurationMs, PauseBeforeMs, StartMs, EndMs, IsDeleted, DeletedBy)
};

}  // namespace quenrel

// Weeds out recorded drawings that would make poor ghosts: the slowest, the inaccurate, and those that begin oddly.
#pragma once

#include "Engine/Data/Files.h"
#include "Engine/Scene/Component.h"
#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

class DrawingFilter : public Component {
public:
    float slowestPercentToRemove = 0.2f;  // a share, rounded down; whoever is as quick as one who stays, stays too
    float minAccuracyThreshold = 0.51f;
    std::vector<Path> drawingJsons;
    bool removeIfFirstLineStartsAtZero = true;
    bool removeIfFirstLineStartsTooLate = true;
    int maxAllowedFirstLineStartMs = 15000;
    bool isEditing = false;  // only then are files deleted

    struct ParsedDrawingEntry {
        int Index = 0;  // in the list
        UploadedDrawingRef Data;
        Path AssetPath;
    };
    struct RemovalFlags {
        bool IsSlowest = false, TooLowAccuracy = false, FirstLineStartZero = false, FirstLineStartsTooLate = false;
        int ReasonCount() const { return IsSlowest + TooLowAccuracy + FirstLineStartZero + FirstLineStartsTooLate; }
        bool ShouldRemove() const { return ReasonCount() > 0; }
    };
    struct FilterStats {
        int TotalListCount = 0, NullAssetsCount = 0, ParseFailedCount = 0, ParsedValidCount = 0, MarkedAsSlowCount = 0;
        int64_t SlowThresholdSeconds = -1;  // of the quickest that is too slow
        int RemovedCount = 0, DeleteFailedCount = 0;
        int RemovedBySlow = 0, RemovedByAccuracy = 0, RemovedByFirstLineZero = 0, RemovedByFirstLineLate = 0;
        int RemovedByMultipleReasons = 0, RemovedOnlyBySlow = 0, RemovedOnlyByAccuracy = 0;
        int RemovedOnlyByFirstLineZero = 0, RemovedOnlyByFirstLineLate = 0;
        FIELDS(TotalListCount, NullAssetsCount, ParseFailedCount, ParsedValidCount, MarkedAsSlowCount,
               SlowThresholdSeconds, RemovedCount, DeleteFailedCount, RemovedBySlow, RemovedByAccuracy,
               RemovedByFirstLineZero, RemovedByFirstLineLate, RemovedByMultipleReasons, RemovedOnlyBySlow,
               RemovedOnlyByAccuracy, RemovedOnlyByFirstLineZero, RemovedOnlyByFirstLineLate)
    };

    // Logs each poor drawing with its reasons, deletes it and takes it off the list. A file that is no drawing stays.
    FilterStats RemoveAndDeleteInvalidDrawings();
    void ClearList();

private:
    std::vector<ParsedDrawingEntry> Parse(FilterStats& stats) const;
    void MarkSlowest(const std::vector<ParsedDrawingEntry>& entries, FilterStats& stats) const;
    RemovalFlags Judge(const UploadedDrawing& drawing, const FilterStats& stats) const;
};

}  // namespace quenrel

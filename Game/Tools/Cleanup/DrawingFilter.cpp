#include "Game/Tools/Cleanup/DrawingFilter.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

std::string Reasons(const DrawingFilter::RemovalFlags& flags, const RemoteDrawingData& drawing) {
    std::vector<std::string> reasons;
    if (flags.IsSlowest) reasons.push_back(fmt::format("takes {} s", drawing.DrawingDurationSeconds));
    if (flags.TooLowAccuracy) reasons.push_back(fmt::format("accuracy {}", drawing.Accuracy));
    if (flags.FirstLineStartZero || flags.FirstLineStartsTooLate) {
        reasons.push_back(fmt::format("first stroke at {} ms", drawing.Lines.front().StartMs));
    }
    return fmt::to_string(fmt::join(reasons, ", "));
}

void CountRemoval(const DrawingFilter::RemovalFlags& flags, DrawingFilter::FilterStats& stats) {
    const bool hasOneReason = flags.ReasonCount() == 1;
    const auto count = [&](bool isReason, int& by, int& onlyBy) {
        by += isReason;
        onlyBy += isReason && hasOneReason;
    };
    ++stats.RemovedCount;
    stats.RemovedByMultipleReasons += !hasOneReason;
    count(flags.IsSlowest, stats.RemovedBySlow, stats.RemovedOnlyBySlow);
    count(flags.TooLowAccuracy, stats.RemovedByAccuracy, stats.RemovedOnlyByAccuracy);
    count(flags.FirstLineStartZero, stats.RemovedByFirstLineZero, stats.RemovedOnlyByFirstLineZero);
    count(flags.FirstLineStartsTooLate, stats.RemovedByFirstLineLate, stats.RemovedOnlyByFirstLineLate);
}

}  // namespace

DrawingFilter::FilterStats DrawingFilter::RemoveAndDeleteInvalidDrawings() {
    FilterStats stats{.TotalListCount = static_cast<int>(drawingJsons.size())};
    const std::vector<ParsedDrawingEntry> entries = Parse(stats);
    MarkSlowest(entries, stats);
    for (const ParsedDrawingEntry& entry : entries) {
        const RemovalFlags flags = Judge(*entry.Data, stats);
        stats.MarkedAsSlowCount += flags.IsSlowest;
        if (!flags.ShouldRemove()) continue;
        LogInfo(fmt::format("[DrawingFilter] {}: {}", entry.AssetPath.string(), Reasons(flags, *entry.Data)));
        if (!isEditing) continue;
        try {
            Files::Delete(entry.AssetPath);
            drawingJsons.erase(drawingJsons.begin() + entry.Index - stats.RemovedCount);
            CountRemoval(flags, stats);
        } catch (const IoError& error) {
            ++stats.DeleteFailedCount;
            LogError(fmt::format("[DrawingFilter] {}", error.what()));
        }
    }
    if (!isEditing) LogWarning("[DrawingFilter] Удаление файлов доступно только в редакторе.");
    return stats;
}

void DrawingFilter::ClearList() {
    LogInfo(fmt::format("Список очищен. Удалено {} ссылок на JSON-файлы.", drawingJsons.size()));
    drawingJsons.clear();
}

std::vector<DrawingFilter::ParsedDrawingEntry> DrawingFilter::Parse(FilterStats& stats) const {
    std::vector<ParsedDrawingEntry> entries;
    for (int index = 0; index < stats.TotalListCount; ++index) {
        const Path& path = drawingJsons[static_cast<size_t>(index)];
        try {
            const std::optional<std::string> json = Files::TryRead(path);
            stats.NullAssetsCount += !json;
            if (!json) continue;
            UploadedDrawingRef drawing = ReadUploadedDrawing(*json);
            // Any other record reads as a drawing with an accuracy of 0.
            if (!drawing || drawing->Lines.empty()) throw std::runtime_error("it has no strokes");
            entries.push_back({index, std::move(drawing), path});
        } catch (const std::exception& error) {
            ++stats.ParseFailedCount;
            LogWarning(fmt::format("[DrawingFilter] {} is no drawing, and stays: {}", path.string(), error.what()));
        }
    }
    stats.ParsedValidCount = static_cast<int>(entries.size());
    return entries;
}

void DrawingFilter::MarkSlowest(const std::vector<ParsedDrawingEntry>& entries, FilterStats& stats) const {
    std::vector<int> seconds;
    for (const ParsedDrawingEntry& entry : entries) seconds.push_back(entry.Data->DrawingDurationSeconds);
    std::ranges::sort(seconds);
    const float slow = Clamp01(slowestPercentToRemove) * static_cast<float>(seconds.size());
    auto first = seconds.end() - static_cast<ptrdiff_t>(slow + 1e-3f);  // 0.7 of 10 are 7
    if (first != seconds.begin()) first = std::upper_bound(first, seconds.end(), first[-1]);
    if (first != seconds.end()) stats.SlowThresholdSeconds = *first;
}

DrawingFilter::RemovalFlags DrawingFilter::Judge(const UploadedDrawing& drawing, const FilterStats& stats) const {
    const int startMs = drawing.IsFirstLineMissing ? -1 : drawing.Lines.front().StartMs;
    return {
        .IsSlowest = stats.SlowThresholdSeconds >= 0 && drawing.DrawingDurationSeconds >= stats.SlowThresholdSeconds,
        .TooLowAccuracy = drawing.Accuracy < minAccuracyThreshold,
        .FirstLineStartZero = removeIfFirstLineStartsAtZero && startMs == 0,
        .FirstLineStartsTooLate = removeIfFirstLineStartsTooLate && startMs > maxAllowedFirstLineStartMs};
}

}  // namespace quenrel

#include "Game/Tools/Quality/DrawingQuality.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Base/Text.h"

namespace quenrel {

using enum DrawingQualityFlag;

namespace {

void CheckFirstLine(int startMs, const DrawingQualityRules& rules, DrawingQualityResult& result) {
    result.FirstLineStartMs = startMs;
    if (rules.RemoveIfFirstLineStartsAtZero && startMs == 0) result.Add(FirstLineStartZero, "First line StartMs == 0.");
    if (rules.RemoveIfFirstLineStartsTooLate && startMs > rules.MaxAllowedFirstLineStartMs) {
        result.Add(FirstLineStartsTooLate,
                   fmt::format("First line StartMs {}ms > {}ms.", startMs, rules.MaxAllowedFirstLineStartMs));
    }
}

void CheckAmounts(const std::vector<LineDataForSave>& lines, const DrawingQualityRules& rules,
                  DrawingQualityResult& result) {
    for (const LineDataForSave& line : lines) {
        result.DeletedLinesCount += line.IsDeleted;
        result.TotalPointsCount += static_cast<int>(line.Points.size());
        ++(IsDrawable(line) ? result.DrawableLinesCount : result.EmptyLinesCount);
    }
    if (result.DrawableLinesCount < rules.MinDrawableLines) {
        result.Add(TooFewDrawableLines,
                   fmt::format("Drawable lines {} < {}.", result.DrawableLinesCount, rules.MinDrawableLines));
    }
    if (result.TotalPointsCount < rules.MinTotalPoints) {
        result.Add(TooFewPoints, fmt::format("Total points {} < {}.", result.TotalPointsCount, rules.MinTotalPoints));
    }
}

}  // namespace

void DrawingQualityResult::Add(DrawingQualityFlag flag, std::string message) {
    if (!HasFlag(flag)) _flags.push_back(flag);
    if (!IsBlank(message)) _messages.push_back(std::move(message));
}

std::string DrawingQualityResult::BuildShortSummary() const {
    return _messages.empty() ? "OK" : fmt::format("{}", fmt::join(_messages, " | "));
}

DrawingQualityResult DrawingQualityAnalyzer::Analyze(const UploadedDrawing* data, const DrawingQualityRules& rules) {
    DrawingQualityResult result;
    if (!data) {
        result.Add(ParseError, "Drawing data is null.");
        return result;
    }
    result.Accuracy = data->Accuracy;
    result.DrawingDurationSeconds = data->DrawingDurationSeconds;
    result.LinesCount = static_cast<int>(data->Lines.size());
    if (data->Accuracy < rules.MinAccuracy) {
        result.Add(LowAccuracy, fmt::format("Accuracy {} < {}.", UpToThreeDecimals(data->Accuracy),
                                            UpToThreeDecimals(rules.MinAccuracy)));
    }
    if (rules.MaxDurationSeconds > 0 && data->DrawingDurationSeconds > rules.MaxDurationSeconds) {
        result.Add(TooLongDuration,
                   fmt::format("Duration {}s > {}s.", data->DrawingDurationSeconds, rules.MaxDurationSeconds));
    }
    if (data->Lines.empty()) {
        result.Add(Empty, "Drawing has no lines.");
    } else if (data->IsFirstLineMissing) {
        result.Add(FirstLineMissing, "First line is null.");
    } else {
        CheckFirstLine(data->Lines.front().StartMs, rules, result);
        CheckAmounts(data->Lines, rules, result);
    }
    return result;
}

bool DrawingQualityAnalyzer::TryAnalyzeJson(std::string_view json, UploadedDrawingRef& data,
                                            DrawingQualityResult& result, const DrawingQualityRules& rules) {
    data = nullptr;
    result = {};
    if (IsBlank(json)) {
        result.Add(ParseError, "JSON is empty.");
        return false;
    }
    try {
        data = ReadUploadedDrawing(json);
    } catch (const std::exception& error) {
        result.Add(ParseError, std::string("JSON parse exception: ") + error.what());
        return false;
    }
    result = Analyze(data.get(), rules);
    return data != nullptr;
}

std::string UpToThreeDecimals(float number) {
    std::string text = fmt::format("{:.3f}", number);
    text.erase(text.find_last_not_of('0') + 1);
    if (text.ends_with('.')) text.pop_back();
    return text;
}

}  // namespace quenrel

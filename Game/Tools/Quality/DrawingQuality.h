// What is wrong with an upload, as far as numbers can tell. It only informs the moderator, and decides nothing.
#pragma once

#include "Game/Tools/Quality/UploadedDrawing.h"

namespace quenrel {

struct DrawingQualityRules {
    float MinAccuracy = 0.51f;
    bool RemoveIfFirstLineStartsAtZero = true;
    bool RemoveIfFirstLineStartsTooLate = true;
    int MaxAllowedFirstLineStartMs = 15000;
    // 0 or less switches these off.
    int MaxDurationSeconds = 0;
    int MinDrawableLines = 1;
    int MinTotalPoints = 2;

    static DrawingQualityRules Default() { return {}; }
};

enum class DrawingQualityFlag {
    None = 0,
    ParseError = 1,
    Empty = 2,
    LowAccuracy = 10,
    TooLongDuration = 11,
    FirstLineMissing = 20,
    FirstLineStartZero = 21,
    FirstLineStartsTooLate = 22,
    TooFewDrawableLines = 30,
    TooFewPoints = 31,
};

class DrawingQualityResult {
public:
    float Accuracy = 0;
    int DrawingDurationSeconds = 0;
    int FirstLineStartMs = -1;  // without a first line
    int LinesCount = 0;
    int DrawableLinesCount = 0;  // deleted ones too
    int DeletedLinesCount = 0;
    int EmptyLinesCount = 0;  // all that aren't drawable
    int TotalPointsCount = 0;

    void Add(DrawingQualityFlag flag, std::string message);
    const std::vector<DrawingQualityFlag>& Flags() const { return _flags; }  // each once
    const std::vector<std::string>& Messages() const { return _messages; }
    bool HasFlag(DrawingQualityFlag flag) const { return std::ranges::count(_flags, flag) > 0; }
    bool HasWarnings() const { return !_flags.empty(); }
    bool IsAcceptable() const { return !HasWarnings(); }
    std::string BuildShortSummary() const;

private:
    std::vector<DrawingQualityFlag> _flags;
    std::vector<std::string> _messages;
};

// Neither throws, whatever it is given.
struct DrawingQualityAnalyzer {
    static DrawingQualityResult Analyze(const UploadedDrawing* data, const DrawingQualityRules& rules = {});
    // False when the text holds no record; the result then says why.
    static bool TryAnalyzeJson(std::string_view json, UploadedDrawingRef& data, DrawingQualityResult& result,
                               const DrawingQualityRules& rules = {});
};

std::string UpToThreeDecimals(float number);  // "0.5", "0.874", "1"

}  // namespace quenrel

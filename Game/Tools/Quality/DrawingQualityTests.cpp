#include <fmt/format.h>
#include <gmock/gmock.h>

#include "Game/Tools/Quality/DrawingQuality.h"

namespace quenrel {
namespace {

using enum DrawingQualityFlag;

std::string Line(int startMs, const std::string& more = "") {
    return fmt::format(R"({{"StartMs":{},{}"Points":[{{"x":0}},{{"x":1}}]}})", startMs, more);
}
std::string Record(const std::string& lines, float accuracy = 0.9f) {
    return fmt::format(R"({{"Lines":[{}],"Accuracy":{},"DrawingDurationSeconds":61}})", lines, accuracy);
}

DrawingQualityResult Judge(const std::string& json, const DrawingQualityRules& rules = {}) {
    UploadedDrawingRef data;
    DrawingQualityResult result;
    const bool isRecord = DrawingQualityAnalyzer::TryAnalyzeJson(json, data, result, rules);
    EXPECT_EQ(isRecord, !result.HasFlag(ParseError));
    EXPECT_EQ(isRecord, data != nullptr);
    return result;
}

TEST(DrawingQualityTests, EachRuleWarnsFromItsLimitOn) {
    const struct {
        std::string json;
        std::vector<DrawingQualityFlag> flags;
        std::string summary;
        DrawingQualityRules rules = {};
    } cases[] = {
        {Record(Line(15000), 0.51f), {}, "OK"},
        {Record(Line(1), 0.5099f), {LowAccuracy}, "Accuracy 0.51 < 0.51."},
        {Record(Line(15001)), {FirstLineStartsTooLate}, "First line StartMs 15001ms > 15000ms."},
        {Record(Line(15001)), {}, "OK", {.RemoveIfFirstLineStartsTooLate = false}},
        {Record(Line(0) + "," + Line(500)), {FirstLineStartZero}, "First line StartMs == 0."},
        {Record(Line(0)), {}, "OK", {.RemoveIfFirstLineStartsAtZero = false}},
        {Record(Line(1)), {}, "OK", {.MaxDurationSeconds = 61}},
        {Record("", 0),
         {LowAccuracy, TooLongDuration, Empty},
         "Accuracy 0 < 0.51. | Duration 61s > 60s. | Drawing has no lines.",
         {.MaxDurationSeconds = 60}},
        {Record("null," + Line(1)), {FirstLineMissing}, "First line is null."},
        {Record("{}," + Line(1)), {FirstLineStartZero}, "First line StartMs == 0."},
        {Record(Line(1, R"("Kind":1,)")), {TooFewDrawableLines}, "Drawable lines 0 < 1."},
        {Record(R"({"StartMs":1,"Points":[{"x":0}]})"), {TooFewPoints}, "Total points 1 < 2."},
        {Record(Line(1) + R"(,{"Points":[{"x":5000}]})"), {}, "OK"},  // the game would leave out that stroke alone
        {"\xEF\xBB\xBF" + Record(Line(1)), {}, "OK"},
        {"   ", {ParseError}, "JSON is empty."},
        {"null", {ParseError}, "Drawing data is null."},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.json);
        const DrawingQualityResult result = Judge(each.json, each.rules);
        EXPECT_EQ(result.Flags(), each.flags);
        EXPECT_EQ(result.BuildShortSummary(), each.summary);
    }
    EXPECT_THAT(Judge("{\"Lines\":[").BuildShortSummary(), testing::StartsWith("JSON parse exception: "));
}

TEST(DrawingQualityTests, DeletedLinesAreDrawableAndMissingOnesEmpty) {
    const auto result =
        Judge(Record(Line(7) + ",null," + Line(8, R"("IsDeleted":true,)") + "," + Line(9, R"("Kind":1,)")));
    EXPECT_TRUE(result.IsAcceptable());
    EXPECT_EQ(result.FirstLineStartMs, 7);
    EXPECT_EQ(result.LinesCount, 4);
    EXPECT_EQ(result.DrawableLinesCount, 2);
    EXPECT_EQ(result.DeletedLinesCount, 1);
    EXPECT_EQ(result.EmptyLinesCount, 2);
    EXPECT_EQ(result.TotalPointsCount, 6);
}

}  // namespace
}  // namespace quenrel

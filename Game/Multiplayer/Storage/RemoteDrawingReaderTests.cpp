#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

#include <gmock/gmock.h>

#include "Engine/Data/Json.h"
#include "Game/Multiplayer/Storage/RemoteDrawingWriter.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {
namespace {

using namespace testing;

std::string Repeated(const std::string& item, int times) {
    std::string list = item;
    while (--times > 0) list += "," + item;
    return list;
}

RemoteDrawingData WithLines(const std::string& lines) { return ReadRemoteDrawing(R"({"Lines":[)" + lines + "]}"); }

TEST(RemoteDrawingReaderTest, WhatTheGameUploadsComesBackAsItWas) {
    RemoteDrawingData record;
    record.Lines = {{.Points = {{1, 2}, {-3.5f, 4}},
                     .LineWidth = 0.25f,
                     .LineColor = {1, 0.5f, 0, 1},
                     .LineType = LineDrawnType::StampCrayon,
                     .SortingOrder = 201,
                     .StepIndex = 2,
                     .StartMs = 900,
                     .EndMs = 1500,
                     .IsDeleted = true,
                     .DeletedBy = DeletionReason::Undo}};
    record.FinalAnimationPlan.emplace().Parts = {{.PartName = "Tail", .StepIndices = {2}, .Motions = {{}}}};
    record.DrawingDurationSeconds = 42;
    record.Accuracy = 0.75f;
    record.PlayerName = "<b>ليلى</b> \"";
    const std::string json = WriteRemoteDrawing(record);
    EXPECT_THAT(json, Not(HasSubstr("Opponents")));
    EXPECT_EQ(WriteRemoteDrawing(ReadRemoteDrawing(json)), json);
}

TEST(RemoteDrawingReaderTest, WhatIsNoRecordIsRefused) {
    for (const std::string& text :
         {std::string(), std::string("<html>"), std::string("[]"), std::string(R"({"Lines":[{"Points":[{"x":1)"),
          std::string(R"({"Accuracy":NaN})"), std::string(R"({"Accuracy":1e999})"), "{}" + std::string(1 << 20, ' ')}) {
        EXPECT_THROW(ReadRemoteDrawing(text), JsonError) << text.substr(0, 30);
    }
    EXPECT_THAT(ReadRemoteDrawing("null").Lines, IsEmpty());
}

TEST(RemoteDrawingReaderTest, AnAbsurdStrokeIsLeftOutAndTheOthersStay) {
    for (const std::string absurd : {R"({"Points":[{"x":3e38},{"x":-3e38}]})", R"({"Points":[{"y":5000}]})",
                                     R"({"Points":[{}],"LineWidth":1e30})"}) {
        EXPECT_THAT(WithLines(absurd + R"(,{"Points":[{}],"StepIndex":7})").Lines,
                    ElementsAre(Field(&LineDataForSave::StepIndex, 7)))
            << absurd;
    }
}

TEST(RemoteDrawingReaderTest, NumbersAndTheNameAreHeldToTheirRanges) {
    const RemoteDrawingData record = ReadRemoteDrawing(
        R"({"Accuracy":37,"DrawingDurationSeconds":2147483647,"PlayerName":"a\nb)" + std::string(5000, 'c') +
        R"(","Lines":[{"Points":[{}],"LineWidth":200,"SortingOrder":2147483647,"LineColor":{"r":1e38,"g":-1,"a":9},)"
        R"("StartMs":-1,"EndMs":2147483647}],"FinalAnimationPlan":{"Parts":[)" +
        Repeated("{}", 1000) + "]}}");
    EXPECT_EQ(record.Accuracy, 1);
    EXPECT_EQ(ReadRemoteDrawing(R"({"Accuracy":-2})").Accuracy, 0);
    EXPECT_EQ(record.DrawingDurationSeconds, 3600);
    EXPECT_EQ(record.PlayerName, "a b" + std::string(61, 'c'));
    EXPECT_FALSE(record.FinalAnimationPlan);
    const LineDataForSave& line = record.Lines.at(0);
    EXPECT_EQ(line.LineWidth, 5);
    EXPECT_EQ(line.SortingOrder, 1'000'000);
    EXPECT_EQ(line.LineColor, (Color{16, 0, 0, 1}));
    EXPECT_EQ(line.StartMs, -1);
    EXPECT_EQ(line.EndMs, 3'600'000);
}

TEST(RemoteDrawingReaderTest, ASmallTextNeverBecomesAHugeReplay) {
    for (const std::string& lines :
         {Repeated(R"({"Points":[{"x":-999},{"x":999}]})", 10'000),
          Repeated(R"({"Points":[{"x":-250},{"x":250}]})", 10'000), Repeated(R"({"Points":[{}],"EndMs":1})", 10'000)}) {
        const PreparedReplay replay = PrepareReplay(WithLines(lines), 0, PerformanceLevel::Ultra);
        size_t points = 0;
        for (const LinePlaybackInfo& line : replay.LinesByStep.at(0)) {
            EXPECT_LT(line.PointCount(), 31'000);
            points += line.Points.size();
        }
        EXPECT_LE(replay.LinesByStep.at(0).size(), 4096u);
        EXPECT_LT(points, 1'300'000u);
        EXPECT_TRUE(std::isfinite(replay.SumOfPauses()));
    }
}

}  // namespace
}  // namespace quenrel

#include "Game/Multiplayer/Storage/RemoteDrawingReader.h"

#include <gmock/gmock.h>

#include "Engine/Data/Json.h"
#include "Engine/Data/Resources.h"
#include "Game/Achievement/Player/NicknameService.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {
namespace {

using namespace testing;

std::string Repeated(const std::string& item, int times) {
    std::string list = item;
    while (--times > 0) list += "," + item;
    return list;
}

// What comes out for the fire, which burns on the right. The child has the water, on the left.
class RemoteDrawingReaderTest : public Test {
protected:
    RemoteDrawingReaderTest() { Resources::Open("Resources"); }

    static RemoteDrawingData Read(const std::string& json) {
        return ReadRemoteDrawing(json, {.drawingId = "WaterAndFire"}, 1);
    }
    static std::vector<LineDataForSave> ReadLines(const std::string& lines) {
        return Read(R"({"Lines":[)" + lines + "]}").Lines;
    }
};

TEST_F(RemoteDrawingReaderTest, WhatIsNoRecordIsRefused) {
    for (const std::string& text :
         {std::string(), std::string("<html>"), std::string("[]"), std::string(R"({"Lines":[{"Points":[{"x":1)"),
          std::string(R"({"Accuracy":NaN})"), "{}" + std::string(1 << 20, ' ')}) {
        EXPECT_THROW(Read(text), JsonError) << text.substr(0, 30);
    }
    EXPECT_THAT(Read("null").Lines, IsEmpty());
    const MultiplayerDrawingConfig picture{.drawingId = "WaterAndFire"};
    for (const int part : {-1, 2}) EXPECT_THROW(ReadRemoteDrawing("{}", picture, part), JsonError);
}

TEST_F(RemoteDrawingReaderTest, AnAbsurdStrokeIsLeftOutAndTheOthersStay) {
    for (const std::string absurd :
         {R"({"Points":[{"x":3e38},{"x":-3e38}]})", R"({"Points":[{"y":5000}]})", R"({"Points":[{}],"LineWidth":1e30})",
          R"({"Points":[{"z":900},{"z":-900},{"z":900}]})", R"({"Points":[{"x":1e39}]})",
          R"({"Points":[{},{"y":-1.5E+999}]})", R"({"Points":[{}],"StepIndex":-1})",
          R"({"Points":[{}],"StepIndex":99})",
          R"({"SortingLayerName":"\"","Points":[{}],"LineWidth":1000000000000000000000000000000000000000})"}) {
        EXPECT_THAT(ReadLines(absurd + R"(,{"Points":[{"x":1e-999}],"StepIndex":6})"),
                    ElementsAre(Field(&LineDataForSave::StepIndex, 6)))
            << absurd;
    }
}

TEST_F(RemoteDrawingReaderTest, AStrokeHasWhatItsStepAndTheToolsGive) {
    const std::string fire = R"("Points":[{"x":5,"y":-2},{"x":5,"y":-1}],"StepIndex":3,)";
    const LineDataForSave strange =
        ReadLines("{" + fire +
                  R"("LineWidth":200,"SortingOrder":2147483647,"SortingLayerName":"NeonLine","LineType":3,)"
                  R"("AnimationType":5,"LineColor":{"r":1e38,"g":-1,"a":0.03},"StartMs":-9,"EndMs":2147483647})")
            .at(0);
    EXPECT_FLOAT_EQ(strange.LineWidth, 0.49f);
    EXPECT_EQ(strange.LineColor, (Color{1, 0, 0, 1}));
    EXPECT_EQ(strange.SortingOrder, 301);
    EXPECT_EQ(strange.SortingLayerName, "Layer04");
    EXPECT_EQ(strange.LineType, LineDrawnType::Fill);
    EXPECT_EQ(strange.AnimationType, LineAnimationType::None);
    EXPECT_EQ(strange.StartMs, -1);
    EXPECT_EQ(strange.EndMs, 3'600'000);
    EXPECT_EQ(ReadLines("{" + fire + R"("LineType":8})").at(0).LineType, LineDrawnType::StampCrayon);

    const RemoteDrawingData neon = ReadRemoteDrawing(R"({"Lines":[{"Points":[{"x":-5}],"LineType":8}]})",
                                                     {.drawingId = "MoonAndRocket", .neon = true}, 0);
    EXPECT_EQ(neon.Lines.at(0).LineType, LineDrawnType::NeonLine);
}

TEST_F(RemoteDrawingReaderTest, NothingIsDrawnOnAnotherPartOrBesideThePage) {
    const struct {
        std::string what, points;
        std::vector<std::pair<float, float>> fromTo;  // of what is left
    } cases[] = {
        {"on the fire", R"({"x":4,"y":-2},{"x":6,"y":-2})", {{4, 6}}},
        {"on its side of the paper", R"({"x":9,"y":4},{"x":10,"y":4})", {{9, 10}}},
        {"on the water", R"({"x":-6,"y":-2},{"x":-4,"y":-2})", {}},
        {"on the water's side", R"({"x":-9,"y":4},{"x":-8,"y":4})", {}},
        {"over everything and back", R"({"x":9,"y":-3},{"x":-9,"y":-3},{"x":9,"y":-3})", {{9, 0}, {0, 9}}},
        {"far out", R"({"x":13,"y":-2},{"x":14,"y":-2})", {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        const auto lines = ReadLines(R"({"StartMs":1000,"EndMs":2000,"Points":[)" + each.points + "]}");
        ASSERT_EQ(lines.size(), each.fromTo.size());
        int time = 1000;
        for (size_t i = 0; i < lines.size(); ++i) {
            EXPECT_NEAR(lines[i].Points.front().x, each.fromTo[i].first, 0.35f);
            EXPECT_NEAR(lines[i].Points.back().x, each.fromTo[i].second, 0.35f);
            EXPECT_GE(lines[i].StartMs, std::exchange(time, lines[i].EndMs));
        }
        EXPECT_LE(time, 2000);
    }
}

TEST_F(RemoteDrawingReaderTest, OnlyNamesThatTheGameGivesAreShown) {
    const auto nameOf = [](const std::string& name) { return Read(R"({"PlayerName":")" + name + "\"}").PlayerName; };
    for (const char* name : {"RUDEsheimer Willy", "<color=#FFF>I hate u</color>Mia", "a\\nb", "\\u202EediR", "Mia "}) {
        EXPECT_EQ(nameOf(name), "") << name;
    }
    NicknameService nicknames;
    for (int i = 0; i < 1000; ++i) {
        const std::string name = nicknames.GeneratePlayerNickname();
        ASSERT_EQ(nameOf(name), name);
    }
}

TEST_F(RemoteDrawingReaderTest, PaperAndEndingAreThePictures) {
    const RemoteDrawingData record =
        Read(R"({"Neon":true,"FinalAnimationPlan":{"Parts":[{"PartName":"a word comes together"}]}})");
    EXPECT_FALSE(record.Neon);
    EXPECT_THAT(record.FinalAnimationPlan->Parts,
                Contains(Field(&FinalDrawingAnimationPartPlan::PartName, Not("a word comes together"))));
}

TEST_F(RemoteDrawingReaderTest, FiguresAreHeldToTheirRanges) {
    const RemoteDrawingData high = Read(R"({"Accuracy":1e999,"DrawingDurationSeconds":2147483647})");
    EXPECT_EQ(high.Accuracy, 1);
    EXPECT_EQ(high.DrawingDurationSeconds, 3600);
    EXPECT_EQ(Read(R"({"Accuracy":-2})").Accuracy, 0);
}

TEST_F(RemoteDrawingReaderTest, ASmallTextNeverBecomesAHugeReplay) {
    for (const std::string& lines :
         {Repeated(R"({"Points":[{"x":-999},{"x":999}]})", 10'000),
          Repeated(R"({"Points":[{"x":-250},{"x":250}]})", 10'000), Repeated(R"({"Points":[{}],"EndMs":1})", 10'000)}) {
        RemoteDrawingData record;
        record.Lines = ReadLines(lines);
        const PreparedReplay replay = PrepareReplay(record, 0, PerformanceLevel::Ultra);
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

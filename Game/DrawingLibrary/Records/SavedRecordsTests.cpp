/*
 * Checks that saved times, the list of drawings and the drawings themselves survive being written
 * and read back. The time tests compare exact spellings in both directions, while the record tests
 * look at pieces of the JSON and at what is read from it.
 */
#include <gmock/gmock.h>

#include "Engine/Data/Json.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"
#include "Game/DrawingLibrary/Records/SerializableDrawingData.h"

namespace quenrel {
namespace {

using testing::HasSubstr;
using testing::Not;

TEST(SavedTime, SpellsMomentsAndDurationsAsTheListFileDoes) {
    const Ticks day = Date{2025, 1, 31}.ToTicks();
    // 14:05:09 is 50709 seconds into the day, and the half second on top must come out as ".5".
    const Ticks afternoon = day + ((14 * 60 + 5) * 60 + 9) * kTicksPerSecond + kTicksPerSecond / 2;
    // The offsets are in minutes, so -210 is spelled -03:30. A single tick is the seventh decimal
    // of a second.
    const std::pair<SavedMoment, const char*> moments[] = {
        {{afternoon, 60}, "2025-01-31T14:05:09.5+01:00"},
        {{day, -210}, "2025-01-31T00:00:00-03:30"},
        {{day + 1, 0}, "2025-01-31T00:00:00.0000001+00:00"},
    };
    for (const auto& [moment, text] : moments) {
        EXPECT_EQ(moment.ToText(), text);
        EXPECT_EQ(SavedMoment::FromText(text), moment);
    }
    // Unlike moments, durations keep all seven decimals when they have a fraction. 26 hours become
    // one day and two hours.
    const std::pair<SavedDuration, const char*> durations[] = {
        {SavedDuration::OfSeconds(161), "00:02:41"},
        {SavedDuration::OfSeconds(0.5), "00:00:00.5000000"},
        {SavedDuration::OfSeconds(26 * 3600), "1.02:00:00"},
        {SavedDuration::OfSeconds(-3), "-00:00:03"},
    };
    for (const auto& [duration, text] : durations) {
        EXPECT_EQ(duration.ToText(), text);
        EXPECT_EQ(SavedDuration::FromText(text), duration);
    }
    // Each text must fail both as a moment and as a duration. Among the reasons are a month 13, a
    // space at the end, an offset or hour of 99, a February 31, a year 0 and a minute 61.
    for (const char* text :
         {"", "2025-01-31", "2025-13-01T00:00:00", "2025-01-31T14:05:09+01:00 ", "noon", "2025-01-31T14:05:09+99:99",
          "9999-12-31T99:00:00", "2025-02-31T00:00:00", "0000-01-01T00:00:00", "00:61:00"}) {
        EXPECT_EQ(SavedMoment::FromText(text), std::nullopt) << text;
        EXPECT_EQ(SavedDuration::FromText(text), std::nullopt) << text;
    }
}

TEST(SavedRecords, LeaveAMissingTitleOutOfTheList) {
    DrawingCollection list;
    list.Drawings.emplace_back().Id = "a";
    const std::string json = ToJson(list, {.leaveOutNone = true});
    EXPECT_THAT(json, Not(HasSubstr("Title")));
    const auto read = FromJson<DrawingCollection>(json);
    ASSERT_EQ(read.Drawings.size(), 1u);
    EXPECT_EQ(read.Drawings[0].Title, std::nullopt);
    // A list that doesn't mention its version gets the member's default, 1.
    EXPECT_EQ(FromJson<DrawingCollection>(R"({"Drawings":[]})").FormatVersion, 1);
}

TEST(SavedRecords, ReadBackEveryFieldOfAStroke) {
    DrawingData drawing;
    LineDataForSave& line = drawing.Lines.emplace_back();
    line.Kind = SavedLineKind::Tile;
    line.Cells = {{1, -2, 0}};
    line.CellSize = 0.2f;
    line.LineType = LineDrawnType::StampWatercolor;
    line.AnimationType = LineAnimationType::WaveAnimator;
    line.DeletedBy = DeletionReason::AutoClearByError;
    // Builds a plan with one part that has one motion, so that nested lists and an optional that
    // is set are covered too.
    drawing.FinalAnimationPlan.emplace().Parts.emplace_back().Motions.emplace_back().Ease = Easing::InOutSine;
    const std::string json = ToJson(drawing);
    EXPECT_THAT(json, HasSubstr(R"({"Lines":[{"Kind":1,"Points":[],"LineWidth":0,)"));
    EXPECT_THAT(json, HasSubstr(R"("Cells":[{"x":1,"y":-2,"z":0}])"));
    // Compares texts rather than records: a value set above that got lost in reading would come
    // back as its default and change the second text.
    EXPECT_EQ(ToJson(FromJson<DrawingData>(json)), json);
}

TEST(SerializableDrawingData, RoundsPointsHalvesToEvenAndKeepsTheLook) {
    DrawingData drawing;
    // Times 100 these are 12.5, 37.5 and -12.5, which go to the even neighbours 12, 38 and -12.
    // Eighths are exact in binary, so they are true halves.
    drawing.Lines.emplace_back().Points = {{0.125f, 0.375f, -0.125f}};
    drawing.Lines[0].SortingLayerName = "Layer07";
    const DrawingData back = DrawingDataExtensions::ToSerializable(drawing, 2).ToDrawingData();
    EXPECT_EQ(back.Lines[0].Points, (std::vector<Vec3>{{0.12f, 0.38f, -0.12f}}));
    EXPECT_EQ(back.Lines[0].SortingLayerName, "Layer07");
}

}  // namespace
}  // namespace quenrel

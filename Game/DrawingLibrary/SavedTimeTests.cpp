/*
 * Checks that saved times survive being written and read back, and that unfit text is refused. The
 * tables are used in both directions, so a change to the format shows up whether the writer or the
 * reader has moved.
 */
#include "Game/DrawingLibrary/SavedTime.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(SavedTime, MomentsReadBackAsTheyWereWritten) {
    const Ticks afternoon = Date{2025, 1, 31}.ToTicks() + (14 * 3600 + 5 * 60 + 9) * kTicksPerSecond;
    const std::pair<SavedMoment, const char*> cases[] = {
        {{afternoon + kTicksPerSecond / 2, 60}, "2025-01-31T14:05:09.5+01:00"},
        {{afternoon, -210}, "2025-01-31T14:05:09-03:30"},
        {{afternoon + 1, 0}, "2025-01-31T14:05:09.0000001+00:00"},
        {{}, "0001-01-01T00:00:00+00:00"},
    };
    for (const auto& [moment, text] : cases) {
        EXPECT_EQ(moment.ToText(), text);
        EXPECT_EQ(SavedMoment::FromText(text), moment);
    }
    // This stands outside the table because it works one way: the writer puts "+00:00" for a zero
    // offset, while the reader also takes a Z.
    EXPECT_EQ(SavedMoment::FromText("2025-01-31T14:05:09Z"), (SavedMoment{afternoon, 0}));
    // The third and fourth texts match the pattern and fail on their values, a day and an hour
    // that don't exist.
    for (const char* text : {"", "yesterday", "2025-02-30T00:00:00", "2025-01-31T25:00:00", "2025-01-31"}) {
        EXPECT_FALSE(SavedMoment::FromText(text)) << text;
    }
}

TEST(SavedTime, DurationsReadBackAsTheyWereWritten) {
    const std::pair<double, const char*> cases[] = {
        {0, "00:00:00"},
        {161.5, "00:02:41.5000000"},
        {93'600, "1.02:00:00"},
        {-5, "-00:00:05"},
    };
    for (const auto& [seconds, text] : cases) {
        EXPECT_EQ(SavedDuration::OfSeconds(seconds).ToText(), text);
        EXPECT_EQ(SavedDuration::FromText(text), SavedDuration::OfSeconds(seconds));
    }
    // "1.2" begins like a day part but lacks minutes and seconds, and 61 minutes are out of range.
    for (const char* text : {"", "12", "00:61:00", "1.2"}) EXPECT_FALSE(SavedDuration::FromText(text)) << text;
}

}  // namespace
}  // namespace quenrel

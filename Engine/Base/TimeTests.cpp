#include "Engine/Base/Time.h"

#include <gtest/gtest.h>

namespace quenrel {
namespace {

TEST(Time, TicksAndDatesMeanTheSame) {
    const std::pair<Date, Ticks> cases[] = {{{1, 1, 1}, 0},
                                            {{1970, 1, 1}, kUnixEpochTicks},
                                            {{2000, 2, 29}, 630'873'792'000'000'000},
                                            {{2024, 12, 31}, 638'712'000'000'000'000}};
    for (const auto& [date, ticks] : cases) {
        EXPECT_EQ(date.ToTicks(), ticks);
        EXPECT_EQ(Date::From(ticks), date);
        EXPECT_EQ(Date::From(ticks + kTicksPerDay - 1), date);
    }
    const TimeOfDay time = TimeOfDay::From(kUnixEpochTicks + (13 * 3600 + 5 * 60 + 9) * kTicksPerSecond + 42);
    EXPECT_EQ(time.hour * 10000 + time.minute * 100 + time.second, 130509);
    EXPECT_EQ(time.fraction, 42);
}

TEST(Time, TheWallClockCanBePretendedAndMovesWithTheFrames) {
    Time::Reset();
    const Ticks midnight = Date{2024, 3, 1}.ToTicks();
    WallClock::Pretend(midnight - kTicksPerSecond, 60);
    EXPECT_EQ(Date::From(WallClock::UtcNow()), (Date{2024, 2, 29}));
    EXPECT_EQ(Date::From(WallClock::LocalNow()), (Date{2024, 3, 1}));
    for (int i = 0; i < 10; ++i) Time::BeginFrame(0.125f, 0.125f);
    EXPECT_EQ(Date::From(WallClock::UtcNow()), (Date{2024, 3, 1}));
    EXPECT_DOUBLE_EQ(Time::RealNow(), 1.25);
    Time::Reset();
    EXPECT_GT(WallClock::UtcNow(), Date({2024, 1, 1}).ToTicks());
}

}  // namespace
}  // namespace quenrel

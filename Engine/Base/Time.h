// Every clock of the game. The frame loop moves them: in the window with real time, in tests with theirs.
// All times are seconds.
#pragma once

#include <chrono>
#include <cstdint>

namespace quenrel {

struct Time {
    // These stand still within a frame.
    static float Delta();  // game time since the last frame; never contains suspended time
    static double Now();   // game time since the start
    static float UnscaledDelta();
    static double UnscaledNow();
    static int64_t Frame();  // frames since the start

    // Moves also within a frame and while the game is suspended: for stopwatches and time limits.
    // Under test time it stands still within a frame, like the others.
    static double RealNow();

    // Set by the frame loop, and by tests that need no loop.
    static void BeginFrame(float delta, float unscaledDelta);
    // With test time, RealNow and the pretended wall clock move only with frames. That is how it starts, until a window
    // runs the loop.
    static void UseTestClock(bool test);
    static bool IsTestClock();
    static void Reset();
};

// A wait counts as over this much early: its length and the frames' times are rounded, and must still meet.
inline constexpr double kTimeSlack = 1e-5;

// Moments as counts of 100 ns since the start of year 1, which is what saved records hold.
using Ticks = int64_t;
inline constexpr Ticks kTicksPerSecond = 10'000'000;
inline constexpr Ticks kTicksPerDay = 864'000'000'000;
inline constexpr Ticks kUnixEpochTicks = 621'355'968'000'000'000;

struct WallClock {
    static Ticks UtcNow();
    static Ticks LocalNow();
    static int LocalOffsetMinutes();  // local time minus UTC, now
    static int64_t UnixSeconds() { return (UtcNow() - kUnixEpochTicks) / kTicksPerSecond; }
    // For tests: the wall clock says this from now on and moves with the frames. 0 gives the real one back.
    static void Pretend(Ticks utc, int localOffsetMinutes = 0);
};

struct Date {
    int year = 1, month = 1, day = 1;
    bool operator==(const Date&) const = default;
    static Date From(Ticks ticks);
    Ticks ToTicks() const;  // midnight
};
struct TimeOfDay {
    int hour = 0, minute = 0, second = 0, fraction = 0;  // fraction in 100 ns
    static TimeOfDay From(Ticks ticks);
};

}  // namespace quenrel

#include "Engine/Base/Time.h"

#include <atomic>
#include <ctime>

namespace quenrel {

namespace {

// Unlike the standard's steady clock, it goes on while the device sleeps.
double SecondsSinceBoot() {
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) / 1e9;
}

struct Clocks {
    float delta = 0, unscaledDelta = 0;
    double now = 0, unscaledNow = 0;
    int64_t frame = 0;
    double start = SecondsSinceBoot();
    std::atomic<bool> isTest = true;  // workers read the clocks too
    std::atomic<double> testNow = 0;
    std::atomic<Ticks> pretendedUtc = 0;
    std::atomic<int> pretendedOffset = 0;
    std::atomic<double> pretendedSince = 0;
};

Clocks& All() {
    static Clocks clocks;
    return clocks;
}

}  // namespace

float Time::Delta() { return All().delta; }
double Time::Now() { return All().now; }
float Time::UnscaledDelta() { return All().unscaledDelta; }
double Time::UnscaledNow() { return All().unscaledNow; }
int64_t Time::Frame() { return All().frame; }

double Time::RealNow() {
    Clocks& clocks = All();
    if (clocks.isTest) return clocks.testNow;
    return SecondsSinceBoot() - clocks.start;
}

void Time::BeginFrame(float delta, float unscaledDelta) {
    Clocks& clocks = All();
    clocks.delta = delta;
    clocks.unscaledDelta = unscaledDelta;
    clocks.now += delta;
    clocks.unscaledNow += unscaledDelta;
    clocks.testNow = clocks.testNow + unscaledDelta;
    ++clocks.frame;
}

void Time::UseTestClock(bool test) { All().isTest = test; }
bool Time::IsTestClock() { return All().isTest; }

void Time::Reset() {
    Clocks& clocks = All();
    clocks.delta = clocks.unscaledDelta = 0;
    clocks.now = clocks.unscaledNow = 0;
    clocks.frame = 0;
    clocks.start = SecondsSinceBoot();
    clocks.isTest = true;
    clocks.testNow = 0;
    clocks.pretendedUtc = 0;
}

Ticks WallClock::UtcNow() {
    const Clocks& clocks = All();
    if (const Ticks pretended = clocks.pretendedUtc) {
        return pretended + static_cast<Ticks>((Time::RealNow() - clocks.pretendedSince) * kTicksPerSecond);
    }
    const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
    return kUnixEpochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(sinceEpoch).count() / 100;
}

int WallClock::LocalOffsetMinutes() {
    const Clocks& clocks = All();
    if (clocks.pretendedUtc) return clocks.pretendedOffset;
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    return static_cast<int>(local.tm_gmtoff / 60);
}

Ticks WallClock::LocalNow() { return UtcNow() + LocalOffsetMinutes() * 60 * kTicksPerSecond; }

void WallClock::Pretend(Ticks utc, int localOffsetMinutes) {
    Clocks& clocks = All();
    clocks.pretendedSince = Time::RealNow();
    clocks.pretendedOffset = localOffsetMinutes;
    clocks.pretendedUtc = utc;
}

Date Date::From(Ticks ticks) {
    const std::chrono::sys_days day{std::chrono::days{(ticks - kUnixEpochTicks) / kTicksPerDay -
                                                      ((ticks - kUnixEpochTicks) % kTicksPerDay < 0 ? 1 : 0)}};
    const std::chrono::year_month_day date{day};
    return {static_cast<int>(date.year()), static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day()))};
}

Ticks Date::ToTicks() const {
    const std::chrono::sys_days days = std::chrono::year{year} / month / day;
    return kUnixEpochTicks + days.time_since_epoch().count() * kTicksPerDay;
}

TimeOfDay TimeOfDay::From(Ticks ticks) {
    const Ticks ofDay = (ticks % kTicksPerDay + kTicksPerDay) % kTicksPerDay;
    const auto seconds = static_cast<int>(ofDay / kTicksPerSecond);
    return {seconds / 3600, seconds / 60 % 60, seconds % 60, static_cast<int>(ofDay % kTicksPerSecond)};
}

}  // namespace quenrel

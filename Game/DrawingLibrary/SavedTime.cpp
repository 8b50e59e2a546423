/*
 * Writes moments and durations as text and reads them back, counting in ticks. A moment is a local
 * time plus its offset from UTC in minutes, so both survive a round trip; a duration is a signed
 * count with an optional day part. Reading gives nullopt for text that doesn't fit, but what
 * follows a fitting beginning is ignored.
 */
#include "Game/DrawingLibrary/SavedTime.h"

#include <fmt/format.h>

#include <cstdio>
#include <cstdlib>

namespace quenrel {

namespace {

constexpr Ticks kTicksPerMinute = 60 * kTicksPerSecond;

// Takes ".5" off the front of a text, as ticks: 5,000,000. Nothing there is 0.
Ticks TakeFraction(const char*& text) {
    if (*text != '.') return 0;
    Ticks ticks = 0, unit = kTicksPerSecond;
    // The seventh digit is worth one tick. After that unit is 0, so further digits are passed over
    // without changing the result.
    for (++text; *text >= '0' && *text <= '9'; ++text) ticks += (*text - '0') * (unit /= 10);
    return ticks;
}

bool IsTime(int hours, int minutes, int seconds) {
    return hours >= 0 && hours < 24 && minutes >= 0 && minutes < 60 && seconds >= 0 && seconds < 60;
}

Ticks TicksOf(int hours, int minutes, int seconds) { return ((hours * 60 + minutes) * 60 + seconds) * kTicksPerSecond; }

}  // namespace

std::string SavedMoment::ToText() const {
    const Date date = Date::From(local);
    const TimeOfDay time = TimeOfDay::From(local);
    std::string text = fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}", date.year, date.month, date.day, time.hour,
                                   time.minute, time.second);
    if (time.fraction != 0) {
        text += fmt::format(".{:07}", time.fraction);
        // 5,000,000 is first written as ".5000000" and then cut to ".5". As the fraction isn't 0
        // here, a digit is left after the point.
        text.erase(text.find_last_not_of('0') + 1);
    }
    // The sign is written separately, since dividing -210 directly would put a minus into both
    // parts instead of giving "-03:30".
    const int offset = std::abs(offsetMinutes);
    return text + fmt::format("{}{:02}:{:02}", offsetMinutes < 0 ? '-' : '+', offset / 60, offset % 60);
}

std::optional<SavedMoment> SavedMoment::FromText(std::string_view text) {
    const std::string copy(text);
    const char* rest = copy.c_str();
    Date date;
    int hours, minutes, seconds, length = 0;
    std::sscanf(rest, "%4d-%2d-%2dT%2d:%2d:%2d%n", &date.year, &date.month, &date.day, &hours, &minutes, &seconds,
                &length);
    // The %n is reached only when the whole pattern has matched, so a length of 0 means that some
    // fields may be unset and must be tested first. A day such as February 30 is caught because it
    // doesn't come back from ticks as the same date.
    if (length == 0 || !IsTime(hours, minutes, seconds) || date.year < 1 || Date::From(date.ToTicks()) != date) {
        return std::nullopt;
    }
    rest += length;
    SavedMoment moment{date.ToTicks() + TicksOf(hours, minutes, seconds)};
    // This also moves rest past the fraction, to where the sign of an offset would be.
    moment.local += TakeFraction(rest);
    if (*rest == '+' || *rest == '-') {
        if (std::sscanf(rest + 1, "%2d:%2d", &hours, &minutes) != 2 || !IsTime(hours, minutes, 0)) return std::nullopt;
        moment.offsetMinutes = (hours * 60 + minutes) * (*rest == '-' ? -1 : 1);
    }
    return moment;
}

// 14:05 at an offset of +60 is 13:05 in UTC.
Ticks SavedMoment::Utc() const { return local - offsetMinutes * kTicksPerMinute; }

std::string SavedDuration::ToText() const {
    const Ticks length = std::abs(ticks);
    const TimeOfDay time = TimeOfDay::From(length);
    std::string text = ticks < 0 ? "-" : "";
    if (length >= kTicksPerDay) text += fmt::format("{}.", length / kTicksPerDay);
    text += fmt::format("{:02}:{:02}:{:02}", time.hour, time.minute, time.second);
    if (time.fraction != 0) text += fmt::format(".{:07}", time.fraction);
    return text;
}

std::optional<SavedDuration> SavedDuration::FromText(std::string_view text) {
    const std::string copy(text);
    const char* rest = copy.c_str();
    // The sign is taken off first and applied to the total, as the 00 in "-00:00:05" couldn't
    // carry it.
    const bool isNegative = *rest == '-';
    if (isNegative) ++rest;
    int days = 0, hours, minutes, seconds, length = 0;
    std::sscanf(rest, "%8d.%2d:%2d:%2d%n", &days, &hours, &minutes, &seconds, &length);
    if (length == 0) {
        // The first attempt may have left the hours in days: "12:30:00" stores 12 there before it
        // fails at the colon.
        days = 0;
        std::sscanf(rest, "%2d:%2d:%2d%n", &hours, &minutes, &seconds, &length);
    }
    if (length == 0 || days < 0 || !IsTime(hours, minutes, seconds)) return std::nullopt;
    rest += length;
    const Ticks ticks = days * kTicksPerDay + TicksOf(hours, minutes, seconds) + TakeFraction(rest);
    return SavedDuration{isNegative ? -ticks : ticks};
}

}  // namespace quenrel

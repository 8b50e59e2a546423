/*
 * Writes moments and durations as text and reads them back. Both readers walk a TextReader over
 * the text from front to back and look at its good flag at the end, so the steps between need no
 * checks of their own. A text is accepted when nothing failed and nothing is left over; otherwise
 * the result is an empty optional.
 */
#include "Game/DrawingLibrary/Records/SavedTime.h"

#include <cstdlib>

#include <fmt/format.h>

namespace quenrel {

namespace {

constexpr Ticks kTicksPerMinute = 60 * kTicksPerSecond;

// Takes numbers and the marks between them off the front of a text. One mistake, and everything after it fails too.
struct TextReader {
    std::string_view text;
    bool good = true;

    bool Take(char mark) {
        if (text.empty() || text.front() != mark) return false;
        text.remove_prefix(1);
        return true;
    }
    // Take comes first so that the mark is consumed even after an earlier mistake; good can't
    // become true again.
    void Expect(char mark) { good = Take(mark) && good; }
    // Stops at mostDigits and leaves further digits in the text, where the next Expect or the
    // final check for leftovers trips over them.
    int64_t Number(size_t fewestDigits, size_t mostDigits) {
        int64_t value = 0;
        size_t digits = 0;
        for (; digits < mostDigits && !text.empty() && text.front() >= '0' && text.front() <= '9'; ++digits) {
            value = value * 10 + (text.front() - '0');
            text.remove_prefix(1);
        }
        good = good && digits >= fewestDigits;
        return value;
    }
    int64_t TwoDigitsBelow(int64_t limit) {
        const int64_t value = Number(2, 2);
        good = good && value < limit;
        return value;
    }
    int64_t HoursAndMinutes() {  // in minutes
        const int64_t hours = TwoDigitsBelow(24);
        Expect(':');
        return hours * 60 + TwoDigitsBelow(60);
    }
    // Hours, minutes and seconds, with up to 7 decimals.
    Ticks TimeOfDay() {
        Ticks ticks = HoursAndMinutes() * kTicksPerMinute;
        Expect(':');
        ticks += TwoDigitsBelow(60) * kTicksPerSecond;
        if (!Take('.')) return ticks;
        const size_t before = text.size();
        Ticks fraction = Number(1, 7);
        // Scales the decimals to ticks by the number of digits read: ".5" is one digit, so 5 is
        // multiplied by ten six times and gives 5000000.
        for (size_t digits = before - text.size(); digits < 7; ++digits) fraction *= 10;
        return ticks + fraction;
    }
};

}  // namespace

std::string SavedMoment::ToText() const {
    const Date date = Date::From(local);
    const TimeOfDay time = TimeOfDay::From(local);
    // A fraction of 0 leaves the string empty, so no lone point is written. Otherwise some digit
    // isn't 0, and the loop below stops there.
    std::string fraction = time.fraction ? fmt::format(".{:07}", time.fraction) : "";
    while (!fraction.empty() && fraction.back() == '0') fraction.pop_back();
    // The sign is written separately; dividing -210 itself would put a minus on both the hours and
    // the minutes.
    const int offset = std::abs(offsetMinutes);
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}{}{}{:02}:{:02}", date.year, date.month, date.day, time.hour,
                       time.minute, time.second, fraction, offsetMinutes < 0 ? '-' : '+', offset / 60, offset % 60);
}

std::optional<SavedMoment> SavedMoment::FromText(std::string_view text) {
    TextReader in{text};
    Date date;
    date.year = static_cast<int>(in.Number(4, 4));
    in.Expect('-');
    date.month = static_cast<int>(in.Number(2, 2));
    in.Expect('-');
    date.day = static_cast<int>(in.Number(2, 2));
    in.Expect('T');
    // Turning the date into ticks and back shows whether the day exists: February 31 passes the
    // range checks but comes back as another date.
    if (!in.good || date.year < 1 || date.month < 1 || date.month > 12 || Date::From(date.ToTicks()) != date)
        return std::nullopt;
    SavedMoment moment{date.ToTicks() + in.TimeOfDay(), 0};
    if (const bool isBehind = in.Take('-'); isBehind || in.Take('+')) {
        moment.offsetMinutes = static_cast<int>(isBehind ? -in.HoursAndMinutes() : in.HoursAndMinutes());
    } else {
        // Optional: a text without Z or an offset is read with offset 0 as well.
        in.Take('Z');
    }
    return in.good && in.text.empty() ? std::optional(moment) : std::nullopt;
}

// The offset is how far local time is ahead, so 14:05 at +60 is 13:05 in UTC.
Ticks SavedMoment::Utc() const { return local - offsetMinutes * kTicksPerMinute; }

std::string SavedDuration::ToText() const {
    // Split without the sign, which is written once in front: -3 seconds become "-00:00:03".
    const Ticks whole = std::abs(ticks);
    const TimeOfDay time = TimeOfDay::From(whole % kTicksPerDay);
    return fmt::format("{}{}{:02}:{:02}:{:02}{}", ticks < 0 ? "-" : "",
                       whole >= kTicksPerDay ? fmt::format("{}.", whole / kTicksPerDay) : "", time.hour, time.minute,
                       time.second, time.fraction ? fmt::format(".{:07}", time.fraction) : "");
}

std::optional<SavedDuration> SavedDuration::FromText(std::string_view text) {
    TextReader in{text};
    const bool isNegative = in.Take('-');
    Ticks ticks = 0;
    // A point before the first colon ends the days, as in "1.02:00:00"; one after it, as in
    // "00:00:00.5", begins the decimals.
    if (const size_t dot = in.text.find('.'); dot < in.text.find(':')) {
        // Seven digits of days come to at most about 8.64e18 ticks, which still fits into 64 bits
        // with a sign.
        ticks = in.Number(1, 7) * kTicksPerDay;
        in.Expect('.');
    }
    ticks += in.TimeOfDay();
    if (!in.good || !in.text.empty()) return std::nullopt;
    return SavedDuration{isNegative ? -ticks : ticks};
}

}  // namespace quenrel

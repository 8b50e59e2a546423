/*
 * Turns a saved drawing's moment, duration and accuracy into short text for display.
 */
#include "Game/DrawingLibrary/Sketchbook/DrawingMetaFmt.h"

#include <locale>

#include <fmt/format.h>

namespace quenrel {

namespace {

std::locale DeviceLocale() {
    try {
        return std::locale("");
    } catch (const std::runtime_error&) {  // it names one that it doesn't have
        // Percent2 still gets a locale this way, with a point as its decimal mark.
        return std::locale::classic();
    }
}

}  // namespace

std::string DrawingMetaFmt::DateYmd(SavedMoment moment) {
    const Date date = Date::From(moment.local);
    return fmt::format("{:04}-{:02}-{:02}", date.year, date.month, date.day);
}

std::string DrawingMetaFmt::MmSs(SavedDuration duration) {
    // Whole division drops part seconds; 3725 seconds then give 62 % 60 = 2 minutes and 5 seconds,
    // "02:05".
    const int64_t seconds = duration.ticks / kTicksPerSecond;
    return fmt::format("{:02}:{:02}", seconds / 60 % 60, seconds % 60);
}

std::string DrawingMetaFmt::Percent2(float fraction) { return fmt::format(DeviceLocale(), "{:.2Lf}%", fraction * 100); }

}  // namespace quenrel

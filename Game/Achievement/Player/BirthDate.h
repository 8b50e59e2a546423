// Ages count by the date in UTC.
#pragma once

#include <chrono>

#include "Engine/Base/Time.h"

namespace quenrel {

inline Date UtcToday() { return Date::From(WallClock::UtcNow()); }

// Of a month from 1 to 12.
inline int DaysInMonth(int year, int month) {
    return static_cast<int>(static_cast<unsigned>((std::chrono::year(year) / month / std::chrono::last).day()));
}

inline bool IsInCalendar(Date date) {
    return date.year >= 1 && date.year <= 9999 && date.month >= 1 && date.month <= 12 && date.day >= 1 &&
           date.day <= DaysInMonth(date.year, date.month);
}

// In whole years; negative for a day that is still to come.
inline int AgeToday(Date birth) {
    const Date today = UtcToday();
    const bool beforeBirthday = today.month < birth.month || (today.month == birth.month && today.day < birth.day);
    return today.year - birth.year - (beforeBirthday ? 1 : 0);
}

}  // namespace quenrel

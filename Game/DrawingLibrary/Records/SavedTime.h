// A date with its time, and a time span, as the list of saved drawings spells them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "Engine/Base/Time.h"

namespace quenrel {

// "2025-01-31T14:05:09.5+01:00": the time on the player's wall when it happened, and how far that was from UTC.
struct SavedMoment {
    Ticks local = 0;
    int offsetMinutes = 0;

    bool operator==(const SavedMoment&) const = default;
    static SavedMoment Now() { return {WallClock::LocalNow(), WallClock::LocalOffsetMinutes()}; }
    Ticks Utc() const;  // what to sort by
    std::string ToText() const;
    static std::optional<SavedMoment> FromText(std::string_view text);
};

// "00:02:41.5000000", with days in front when there are any: "1.02:00:00".
struct SavedDuration {
    Ticks ticks = 0;

    bool operator==(const SavedDuration&) const = default;
    static SavedDuration OfSeconds(double seconds) { return {static_cast<Ticks>(seconds * kTicksPerSecond)}; }
    std::string ToText() const;
    static std::optional<SavedDuration> FromText(std::string_view text);
};

}  // namespace quenrel

// How the facts about a saved drawing are written.
#pragma once

#include <string>

#include "Game/DrawingLibrary/Records/SavedTime.h"

namespace quenrel {

struct DrawingMetaFmt {
    static std::string DateYmd(SavedMoment moment);   // "2025-01-31", where the player was then
    static std::string MmSs(SavedDuration duration);  // "02:05", without whole hours
    static std::string Percent2(float fraction);      // "87.50%", with the device's decimal mark
};

}  // namespace quenrel

#pragma once

#include "Engine/Base/Fields.h"

namespace quenrel {

struct DadiZazeBalance {
    int hpMax = 1000;
    float roundTime = 60;  // seconds
    // What a figure takes from the other side, by its accuracy.
    int dmgLow = 15;                 // below 0.75
    int dmgMid = 25;                 // below 0.9
    int dmgHigh = 40;                // nearly perfect
    int dmgPerfect = 60;             // 0.9995 and more
    int streakBonus = 10;            // on top, for every perfect figure in a row after the first
    float coverageThreshold = 0.4f;  // a stroke that covers this share of the figure completes it
    float errorThreshold = 0.8f;     // one that leaves more than this share uncovered is a miss
    FIELDS(hpMax, roundTime, dmgLow, dmgMid, dmgHigh, dmgPerfect, streakBonus, coverageThreshold, errorThreshold)
};

}  // namespace quenrel

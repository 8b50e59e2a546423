// What another player's stroke may cost this device while it grows.
#pragma once

#include "Game/DrawScripts/Brushes/LineDrawnType.h"
#include "Game/DrawScripts/Drawers/StrokeCenterLine.h"

namespace quenrel {

struct RemoteStrokeBudget {
    // For the strongest device; weaker ones make less of it.
    struct Tuning {
        float targetStep;
        int maxSubdiv;
        float stampStepMultiplier;
        float ribbonInterval, stampInterval;
        int ribbonMinNewPoints, stampMinNewPoints;
    };
    static RemoteStrokeBudget For(LineDrawnType brush, const Tuning& tuning);

    int pointsAFrame = 0;
    int minNewPoints = 0;  // that are worth a rebuild
    float interval = 0;    // seconds between two rebuilds
    StrokeCenterLine::Steps steps;
};

}  // namespace quenrel

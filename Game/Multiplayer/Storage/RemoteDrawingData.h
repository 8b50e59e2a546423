// One part of a picture as a player drew it: what is uploaded after a match, and what a ghost draws again.
#pragma once

#include <string>

#include "Game/DrawingLibrary/Records/DrawingData.h"

namespace quenrel {

struct RemoteDrawingData : DrawingData {
    int DrawingDurationSeconds = 0;
    float Accuracy = 0;  // 0..1
    std::string PlayerName;
    int Index = 0;  // in a file the part, in a match the ghost's slot

    SOME_FIELDS(Lines, Neon, TouchType, FinalAnimationPlan, DrawingDurationSeconds, Accuracy, PlayerName, Index)
};

}  // namespace quenrel

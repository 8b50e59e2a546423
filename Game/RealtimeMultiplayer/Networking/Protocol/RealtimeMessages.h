// The records that travel whole, each as the JSON text of one call. The fields' names are part of the protocol. An
// `actorNumber` is the player's own, their first, which stays when they come back.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

// The start of a stroke that is being drawn.
struct BeginLineData {
    float x = 0, y = 0;
    float lineWidth = 0;
    float r = 0, g = 0, b = 0, a = 0;
    int actorNumber = 0;
    std::string sortingLayer;
    int sortingOrder = 0;
    int stepIndex = 0;
    int lineType = 0;  // a LineDrawnType
    FIELDS(x, y, lineWidth, r, g, b, a, actorNumber, sortingLayer, sortingOrder, stepIndex, lineType)
    bool operator==(const BeginLineData&) const = default;
};

// Its next points: at least one, and as many x as y.
struct AppendLineData {
    std::vector<float> xPoints, yPoints;
    int actorNumber = 0;
    FIELDS(xPoints, yPoints, actorNumber)
    bool operator==(const AppendLineData&) const = default;
};

// A player's result at the end of a match.
struct DrawStatsDTO {
    float accuracy = 0;
    int durationSec = 0;
    int lineCount = 0;
    int actorNumber = 0;
    FIELDS(accuracy, durationSec, lineCount, actorNumber)
    bool operator==(const DrawStatsDTO&) const = default;
};

}  // namespace quenrel

// A finished stroke as it is sent to the other players of a room and kept there for those who join late.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct FinalStrokeData {
    int actorNumber = 0;
    std::string playerId;
    int stepIndex = 0;
    float lineWidth = 0;  // of the brush; the visible ink is 1.4 times as wide
    float r = 0, g = 0, b = 0, a = 0;
    std::string sortingLayer;
    int sortingOrder = 0;
    std::vector<float> xs, ys;
    int lineType = 0;      // a LineDrawnType
    bool isPlain = false;  // it is more than its seat may paint: never sent, each game finds out by itself
    SOME_FIELDS(actorNumber, playerId, stepIndex, lineWidth, r, g, b, a, sortingLayer, sortingOrder, xs, ys, lineType)
    bool operator==(const FinalStrokeData&) const = default;
};

}  // namespace quenrel

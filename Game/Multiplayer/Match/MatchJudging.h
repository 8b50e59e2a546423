// Who has won a ghost match. Accuracies are compared in thousandths, as the result screen shows them.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "Game/Multiplayer/Results/MatchResult.h"

namespace quenrel {

int ToAccMilli(float accuracy);
float FromAccMilli(int accMilli);

int32_t BuildDeterministicSeed(std::string_view drawingId, int ghostIndex, int partIndex);
// What a ghost's accuracy counts as. Nobody shall lose to a recording by a hair: a ghost that is only just ahead ends
// just behind, the more readily in the player's first drawing.
int AdjustReplayAccMilliIfCloseLoss(int player, int ghost, int32_t seed, bool isFirstDrawing);

struct Standing {
    int Place = 1;                      // ties never push the player down
    std::optional<MatchResult> Result;  // none between the first and the last place, and without ghosts
    bool operator==(const Standing&) const = default;
};
Standing StandingAmong(int player, std::span<const int> ghosts);

}  // namespace quenrel

/*
 * Turns accuracies into whole thousandths, so that ties are exact, and judges a player against
 * recorded ghosts. A ghost's figure may first be moved below the player's, by an amount drawn from
 * a seed; the player is then placed among the resulting figures. The functions share no state, so
 * equal inputs give equal outcomes.
 */
#include "Game/Multiplayer/Match/MatchJudging.h"

#include <algorithm>

#include "Engine/Base/Math.h"
#include "Engine/Base/Text.h"

namespace quenrel {

int ToAccMilli(float accuracy) { return RoundHalfEven(Clamp01(accuracy) * 1000); }
float FromAccMilli(int accMilli) { return static_cast<float>(std::clamp(accMilli, 0, 1000)) / 1000; }

// FNV-1a, over whole 16-bit units of the id and then the two numbers.
int32_t BuildDeterministicSeed(std::string_view drawingId, int ghostIndex, int partIndex) {
    uint32_t hash = 2166136261u;
    const auto add = [&hash](uint32_t value) { hash = (hash ^ value) * 16777619u; };
    for (const char32_t letter : ToCodePoints(drawingId)) {
        // Such a letter goes in as two UTF-16 surrogates, the high one first: U+1F409 gives 0xD83D
        // and then 0xDC09.
        if (letter > 0xFFFF) add(0xD800 + ((letter - 0x10000) >> 10));
        add(letter > 0xFFFF ? 0xDC00 + (letter & 0x3FF) : letter);
    }
    add(static_cast<uint32_t>(ghostIndex));
    add(static_cast<uint32_t>(partIndex));
    return static_cast<int32_t>(hash);
}

int AdjustReplayAccMilliIfCloseLoss(int player, int ghost, int32_t seed, bool isFirstDrawing) {
    const int closeMargin = isFirstDrawing ? 40 : 15, leastLead = isFirstDrawing ? 3 : 1;
    if (ghost <= player || ghost - player > closeMargin) return ghost;
    // The remainder is taken before the sign is dropped, so INT32_MIN never reaches std::abs. For
    // 800 against 810 in a later drawing, seed -4 gives 800 - 1 - 1 = 798.
    return std::max(0, player - leastLead - std::abs(seed % 3));
}

Standing StandingAmong(int player, std::span<const int> ghosts) {
    const auto ahead = std::ranges::count_if(ghosts, [player](int ghost) { return ghost > player; });
    const int place = static_cast<int>(ahead) + 1;
    if (ghosts.empty()) return {place, std::nullopt};
    if (ghosts.size() == 1 && ghosts[0] == player) return {place, MatchResult::Draw};
    if (ahead == 0) return {place, MatchResult::Victory};
    if (ahead == std::ssize(ghosts)) return {place, MatchResult::Defeat};
    return {place, std::nullopt};
}

}  // namespace quenrel

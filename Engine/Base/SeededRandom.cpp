/*
 * Fills a ring of 55 numbers from the seed, mixes it four times, then makes each draw by
 * subtracting one entry from another and storing the result in place. Every step is integer
 * arithmetic until the final scaling, so the sequence repeats.
 */
#include "Engine/Base/SeededRandom.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace quenrel {

namespace {

constexpr int32_t kModulus = std::numeric_limits<int32_t>::max();
constexpr int32_t kGolden = 161803398;
constexpr size_t kLag = 21;

// Large seeds overflow while the state is filled, and the way they wrap around is part of the sequence.
int32_t Minus(int32_t a, int32_t b) {
    const auto difference = static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
    return difference < 0 ? difference + kModulus : difference;
}

}  // namespace

SeededRandom::SeededRandom(int32_t seed) {
    const size_t size = _state.size();
    // The lowest int has no positive counterpart, so it is treated as kModulus.
    int32_t before = kGolden - (seed < -kModulus ? kModulus : std::abs(seed)), next = 1;
    _state.back() = before;
    for (size_t i = 1; i < size; ++i) {
        // 21 and 55 share no factor, so the steps reach each entry but the last exactly once.
        int32_t& entry = _state[kLag * i % size - 1];
        entry = next;
        next = Minus(before, next);
        before = entry;
    }
    for (int round = 0; round < 4; ++round) {
        for (size_t i = 0; i < size; ++i) _state[i] = Minus(_state[i], _state[(i + 31) % size]);
    }
}

double SeededRandom::NextDouble() {
    int32_t& entry = _state[_at];
    // The cap keeps the result below 1.
    entry = std::min(Minus(entry, _state[(_at + kLag) % _state.size()]), kModulus - 1);
    _at = (_at + 1) % _state.size();
    return entry * (1.0 / kModulus);
}

}  // namespace quenrel

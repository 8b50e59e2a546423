// Chance that repeats: one seed gives the same draws on every machine and in every version of the game.
// It is Knuth's subtractive generator (The Art of Computer Programming, volume 2, section 3.2.2).
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

namespace quenrel {

class SeededRandom {
public:
    explicit SeededRandom(int32_t seed);  // its sign makes no difference

    double NextDouble();                                                    // 0..1, without 1
    int Next(int count) { return static_cast<int>(NextDouble() * count); }  // 0..count - 1

private:
    std::array<int32_t, 55> _state{};
    size_t _at = 0;
};

}  // namespace quenrel

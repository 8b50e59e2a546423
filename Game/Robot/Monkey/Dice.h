// The monkey's luck. It is not the game's, which is thrown as often as the game likes.
#pragma once

#include <iterator>
#include <random>

namespace quenrel {

class Dice {
public:
    explicit Dice(uint32_t seed) : _source(seed) {}

    uint32_t Seed() { return static_cast<uint32_t>(_source()); }  // for other dice
    int Below(size_t count) { return static_cast<int>(_source() % count); }
    bool OneIn(int times) { return Below(times) == 0; }
    float Between(float min, float max) { return min + (max - min) * static_cast<float>(Below(10001)) / 10000; }
    template <class Choices>
    auto Of(const Choices& choices) {
        return *(std::begin(choices) + Below(std::size(choices)));
    }

private:
    std::mt19937 _source;
};

}  // namespace quenrel

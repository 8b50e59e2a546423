// Hand-drawn strokes to measure with: a spiral with a slow wobble and a small tremor, a point every 0.05 units. A
// longer one continues a shorter one.
#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

inline std::vector<Vec2> Spiral(int count, uint32_t seed = 1) {
    uint32_t state = seed * 2654435761u + 12345u;
    const auto chance = [&] {
        state = state * 1664525u + 1013904223u;
        return (state >> 8) / 16777216.0;
    };
    std::vector<Vec2> points;
    const double phase = chance() * 6;
    for (double t = 0; static_cast<int>(points.size()) < count;) {
        const double radius = 0.4 + 0.1435 * t, wobbly = radius + 0.03 * std::sin(7 * t + phase);
        const double x = (chance() - 0.5) * 0.008, y = (chance() - 0.5) * 0.008;
        points.push_back({static_cast<float>(wobbly * std::cos(t + phase) + x),
                          static_cast<float>(wobbly * std::sin(t + phase) + y)});
        t += 0.05 / radius;
    }
    return points;
}

}  // namespace quenrel

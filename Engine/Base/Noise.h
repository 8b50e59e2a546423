#pragma once

#include <cmath>

#include "Engine/Base/Math.h"

namespace quenrel {

// Smooth noise that changes with time, also when that is months. It repeats itself after 256.
inline float NoiseOverTime(float place, double time) {
    return PerlinNoise(place, static_cast<float>(std::fmod(time, 256)));
}

}  // namespace quenrel

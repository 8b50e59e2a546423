// Chance. The game shares one unseeded source; tests may seed it.
#pragma once

#include <cstdint>
#include <string>

#include "Engine/Base/Math.h"

namespace quenrel {

struct Random {
    static float Value();                      // 0..1, both ends
    static float Range(float min, float max);  // both ends
    static int Range(int min, int max);        // max excluded; min when there is nothing between
    static Vec3 InsideUnitSphere();
    static void Seed(uint64_t seed);
};

std::string NewGuid(bool dashes = true);  // lower case; 36 characters, or 32 without dashes

}  // namespace quenrel

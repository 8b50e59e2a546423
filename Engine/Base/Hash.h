// Hashes that are the same on every machine and in every run.
#pragma once

#include <cstdint>
#include <string_view>

namespace quenrel {

constexpr uint32_t Fnv1a32(std::string_view bytes, uint32_t hash = 2166136261u) {
    for (const char c : bytes) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return hash;
}

// Takes one more value into a hash. For comparing, not for storing.
constexpr uint64_t Stir(uint64_t hash, uint64_t value) {
    hash = (hash ^ value) * 0x9E3779B97F4A7C15ull;
    return hash ^ hash >> 32;
}

}  // namespace quenrel

// Hashes that are the same on every machine and in every run.
#pragma once

#include <cstdint>
#include <string_view>

namespace quenrel {

constexpr uint32_t Fnv1a32(std::string_view bytes, uint32_t hash = 2166136261u) {
    for (const char c : bytes) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return hash;
}

}  // namespace quenrel

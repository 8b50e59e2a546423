/*
 * Draws chance from one generator shared by the whole process, and ids from the system's device
 * instead. Value and both Range methods end in Next, which takes the lock for a single draw, so a
 * seeded run repeats only if the draws also come in the same order.
 */
#include "Engine/Base/Random.h"

#include <mutex>
#include <random>

namespace quenrel {

namespace {

std::mutex gMutex;

// Call it with gMutex held: the generator itself has no lock.
std::mt19937_64& Source() {
    static std::mt19937_64 source{std::random_device{}()};
    return source;
}

uint64_t Next() {
    const std::lock_guard lock(gMutex);
    return Source()();
}

}  // namespace

// The 24 bits left fit a float exactly, and dividing by 2^24 - 1 makes 1 reachable.
float Random::Value() { return static_cast<float>(Next() >> 40) / static_cast<float>((1 << 24) - 1); }

float Random::Range(float min, float max) { return min + (max - min) * Value(); }

int Random::Range(int min, int max) {
    if (max <= min) return min;
    // Widened first, as the span from the lowest int to the highest overflows 32 bits.
    const auto span = static_cast<uint64_t>(static_cast<int64_t>(max) - min);
    return static_cast<int>(min + static_cast<int64_t>(Next() % span));
}

// Draws from the cube until a point falls inside the sphere, which keeps the spread even.
Vec3 Random::InsideUnitSphere() {
    for (;;) {
        const Vec3 point{Range(-1.0f, 1.0f), Range(-1.0f, 1.0f), Range(-1.0f, 1.0f)};
        if (point.LengthSquared() <= 1) return point;
    }
}

void Random::Seed(uint64_t seed) {
    const std::lock_guard lock(gMutex);
    Source().seed(seed);
}

std::string NewGuid(bool dashes) {
    std::random_device device;  // ids must not repeat between machines, whatever the shared source was seeded with
    uint8_t bytes[16];
    for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(device());
    bytes[6] = (bytes[6] & 0x0F) | 0x40;
    bytes[8] = (bytes[8] & 0x3F) | 0x80;
    std::string text;
    for (int i = 0; i < 16; ++i) {
        if (dashes && (i == 4 || i == 6 || i == 8 || i == 10)) text += '-';
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

}  // namespace quenrel

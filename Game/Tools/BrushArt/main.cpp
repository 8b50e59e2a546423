// Draws the stamps that the textured brushes are made of, and a stroke of each brush for the list of brushes.
//
//   build/MakeBrushArt      writes into Resources/, to be run from the project's folder after a change here
//
// Stamps are white: a stroke's colour comes from its vertices. What matters is how strong they are where.
#include <cstdio>

#include "Engine/Base/Random.h"
#include "Engine/Data/Files.h"
#include "Engine/Graphics/Bitmap.h"

using namespace quenrel;

namespace {

constexpr int kSize = 128, kLowSize = 32;

float Edge(float from, float to, float value) { return SmoothStep((value - from) / (to - from)); }

// Layers of noise, each half as large and half as strong as the one before.
float Cloud(Vec2 p, float seed) {
    float sum = 0, weight = 0.5f;
    for (int octave = 0; octave < 4; ++octave, weight *= 0.5f, p *= 2) sum += weight * PerlinNoise(p.x + seed, p.y - seed);
    return sum / 0.9375f;
}

// `strength` is asked at places from -1 to 1 in both directions.
template <class Strength>
Bitmap Stamp(int size, Strength strength) {
    Bitmap stamp(size, size);
    constexpr int kSamples = 3;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            float sum = 0;
            for (int i = 0; i < kSamples * kSamples; ++i) {
                const Vec2 inPixel{static_cast<float>(i % kSamples) + 0.5f, static_cast<float>(i / kSamples) + 0.5f};
                const Vec2 pixel = Vec2{static_cast<float>(x), static_cast<float>(y)} + inPixel / kSamples;
                sum += Clamp01(strength(pixel * (2 / static_cast<float>(size)) - Vec2{1, 1}));
            }
            stamp.At(x, y) = Rgba8::From({1, 1, 1, sum / (kSamples * kSamples)});
        }
    }
    return stamp;
}

float Pencil(Vec2 p) {
    const float grain = Cloud(p * 9, 3);
    return Edge(0.95f, 0.45f, p.Length() + 0.25f * (grain - 0.5f)) * Edge(0.36f, 0.6f, grain);
}

float Soft(Vec2 p) {
    const float inside = Clamp01(1 - p.Length());
    return inside * inside * (3 - 2 * inside);
}

float Crayon(Vec2 p) {
    const float wax = Cloud(p * 6, 11), edge = Cloud(p * 3, 29);
    return Edge(0.95f, 0.8f, p.Length() + 0.35f * (edge - 0.5f)) * Edge(0.38f, 0.52f, wax);
}

// A flat felt tip, across the stroke.
float Highlighter(Vec2 p) {
    const Vec2 out{std::max(std::abs(p.x) - 0.32f, 0.0f), std::max(std::abs(p.y) - 0.82f, 0.0f)};
    return Edge(0.14f, 0.08f, out.Length());
}

float Charcoal(Vec2 p) {
    const float dust = Cloud(p * 8, 41), lumps = Cloud(p * 2.5f, 53);
    return Edge(1, 0.3f, p.Length() + 0.5f * (lumps - 0.5f)) * Edge(0.4f, 0.62f, dust);
}

float Wash(Vec2 p) {
    const float shore = 0.86f + 0.3f * (Cloud(p * 2, 67) - 0.5f), r = p.Length() / shore;
    return Edge(1, 0.93f, r) * (0.45f + 0.55f * Edge(0.6f, 0.97f, r));  // pigment gathers at the shore
}

float Pigment(Vec2 p) {
    const float r = p.Length() + 0.4f * (Cloud(p * 2, 71) - 0.5f);
    return Edge(0.95f, 0.6f, r) * Edge(0.42f, 0.62f, Cloud(p * 4, 83));
}

// Droplets, more and larger ones towards the middle.
struct Spray {
    struct Drop {
        Vec2 place;
        float radius;
    };
    std::vector<Drop> drops;
    Spray() {
        Random::Seed(5);
        for (int i = 0; i < 90; ++i) {
            const float far = std::sqrt(-std::log(1 - 0.97f * Random::Value())) * 0.5f, angle = Random::Range(0.0f, 2 * kPi);
            const float radius = Random::Range(0.018f, 0.05f) * (1.15f - 0.5f * far);
            if (far + radius < 0.98f) drops.push_back({Vec2{std::cos(angle), std::sin(angle)} * far, radius});
        }
    }
    float operator()(Vec2 p) const {
        float strength = 0;
        for (const Drop& drop : drops) {
            strength = std::max(strength, Edge(drop.radius, drop.radius * 0.6f, Distance(p, drop.place)));
        }
        return strength;
    }
};

template <class Strength>
void Write(const std::string& name, Strength strength) {
    Files::WriteAtomically("Resources/Brushes/Stamps/" + name + ".png", EncodePng(Stamp(kSize, strength)));
    Files::WriteAtomically("Resources/Pencil Stamps/" + name + "_Low.png", EncodePng(Stamp(kLowSize, strength)));
}

}  // namespace

int main() {
    Write("Pencil", Pencil);
    Write("Soft", Soft);
    Write("Crayon", Crayon);
    Write("Highlighter", Highlighter);
    Write("Charcoal", Charcoal);
    Write("Spray", Spray());
    Write("Wash", Wash);
    Write("Pigment", Pigment);
    return 0;
}

// Closed outlines to triangles: wobbly circles that don't cross themselves, and a star drawn in one go.
#include <cmath>

#include "Benchmarks/Figure.h"
#include "Engine/Spline/Tessellator.h"

namespace quenrel {
namespace {

constexpr double kTau = 6.283185307179586;

std::vector<Vec3> Around(int count, int turns, double (*radius)(double angle, double chance)) {
    std::vector<Vec3> outline;
    uint32_t state = 99;
    for (int i = 0; i < count; ++i) {
        state = state * 1664525u + 1013904223u;
        const double angle = turns * kTau * i / count, r = radius(angle, (state >> 8) / 16777216.0);
        outline.emplace_back(static_cast<float>(r * std::cos(angle)), static_cast<float>(r * std::sin(angle)));
    }
    return outline;
}

void Tessellation() {
    auto say = [](const std::string& figure, const std::vector<Vec3>& outline) {
        Anchors::SayTime(figure, [&] { benchmark::DoNotOptimize(Tessellate(outline)); });
    };
    for (const int count : {24, 256, 2048}) {
        say("tess_" + std::to_string(count), Around(count, 1, [](double a, double chance) {
                return 3 * (1 + 0.15 * std::sin(5 * a) + 0.05 * std::sin(17 * a)) + 0.01 * (chance - 0.5);
            }));
    }
    say("tess_crossing_256",
        Around(256, 2, [](double a, double) { return 2 + std::cos(2.5 * a) + 0.05 * std::sin(8.5 * a); }));
}
const Anchors kTessellation("tess", Tessellation);

}  // namespace
}  // namespace quenrel

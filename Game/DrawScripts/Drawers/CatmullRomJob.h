// A smooth curve through the pointer's points, as a list of samples.
#pragma once

#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

// Calls emit(sample) for the curve from control[segment] to the next point. Every control point stays exactly on the
// curve; the first one belongs to segment 0. Depends on two points before and after the segment's start, no more.
template <class Emit>
void SampleCatmullRom(std::span<const Vec2> control, size_t segment, float targetStep, int maxSubdiv, Emit&& emit) {
    const size_t last = control.size() - 1;
    const Vec2 p1 = control[segment], p2 = control[segment + 1];
    if (segment == 0) emit(p1, true);
    const int steps = std::clamp(static_cast<int>(std::ceil(Distance(p1, p2) / targetStep)), 1, std::max(maxSubdiv, 1));
    if (steps > 1) {
        const Vec2 p0 = control[segment > 0 ? segment - 1 : 0], p3 = control[std::min(segment + 2, last)];
        // Knots are as far apart as the points, which keeps the curve from overshooting between uneven ones.
        const auto knotStep = [](Vec2 a, Vec2 b) { return std::sqrt(std::max((b - a).LengthSquared(), 1e-8f)); };
        const float d01 = knotStep(p0, p1), d12 = knotStep(p1, p2), d23 = knotStep(p2, p3);
        const float by01 = 1 / d01, by12 = 1 / d12, by23 = 1 / d23, by02 = 1 / (d01 + d12), by13 = 1 / (d12 + d23);
        for (int k = 1; k < steps; ++k) {
            const float t = d12 * static_cast<float>(k) / static_cast<float>(steps);  // from p1
            const Vec2 a = Lerp(p0, p1, (t + d01) * by01), b = Lerp(p1, p2, t * by12),
                       c = Lerp(p2, p3, (t - d12) * by23);
            emit(Lerp(Lerp(a, b, (t + d01) * by02), Lerp(b, c, t * by13), t * by12), false);
        }
    }
    emit(p2, true);
}

struct CatmullRomJob {
    std::span<const Vec2> control;
    float targetStep = 0;  // between samples
    int maxSubdiv = 1;     // most samples between two control points
    std::vector<Vec2>* dest = nullptr;
    float minOut = 0;  // samples closer than this to the one before are left out, control points never

    void Run() const {
        if (control.size() > 1) Run(0, control.size() - 1);
    }
    // Only some of the stretches between control points; what `dest` holds already stays.
    void Run(size_t first, size_t end) const {
        for (size_t i = first; i < end; ++i) {
            SampleCatmullRom(control, i, targetStep, maxSubdiv, [this](Vec2 p, bool isControl) {
                if (!IsFinite(p)) return;
                if (!isControl && !dest->empty() && (p - dest->back()).LengthSquared() < minOut * minOut) return;
                dest->push_back(p);
            });
        }
    }
};

}  // namespace quenrel

#pragma once

#include "Engine/Spline/Spline.h"

namespace quenrel {

struct SplineExtensions {
    // A coarse look: whether the point is near one of ten places on the spline. The end isn't among them.
    static bool ContainsPoint(const Spline& spline, Vec3 point, float tolerance) {
        for (int i = 0; i < 10; ++i) {
            if (Distance(spline.At(static_cast<float>(i) * 0.1f), point) <= tolerance) return true;
        }
        return false;
    }
};

}  // namespace quenrel

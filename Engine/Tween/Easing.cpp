/*
 * Turns a share of the time into a share of the change. Ease() settles the ends and the special
 * numbers, then finds the family of the easing and which of its three forms is wanted. Only the
 * "in" forms have formulas, in In(); "out" is that curve turned by half a turn, and "in-out" is
 * one of each at half size.
 */
#include "Engine/Tween/Easing.h"

#include <cmath>

#include "Engine/Base/Math.h"

namespace quenrel {

namespace {

// Four arcs of one parabola, which meet at 1. The second has its lowest point, 0.75, at 1.5 /
// 2.75; half a unit to either side adds 7.5625 * (0.5 / 2.75)^2 = 0.25.
float OutBounce(float t) {
    constexpr float kSteepness = 7.5625f, kSpan = 2.75f;
    if (t < 1 / kSpan) return kSteepness * t * t;
    const float middle = t < 2 / kSpan ? 1.5f : t < 2.5f / kSpan ? 2.25f : 2.625f;
    const float height = t < 2 / kSpan ? 0.75f : t < 2.5f / kSpan ? 0.9375f : 0.984375f;
    t -= middle / kSpan;
    return kSteepness * t * t + height;
}

// The "in" curve of each family; the others are made of it.
float In(Easing family, float t, float overshoot, float elasticPeriod) {
    switch (family) {
        case Easing::InSine:
            return 1 - std::cos(t * kPi / 2);
        case Easing::InQuad:
            return t * t;
        case Easing::InCubic:
            return t * t * t;
        case Easing::InQuart:
            return t * t * t * t;
        case Easing::InQuint:
            return t * t * t * t * t;
        case Easing::InExpo:
            return t > 0 ? std::exp2(10 * (t - 1)) : 0;
        case Easing::InCirc:
            return 1 - std::sqrt(1 - t * t);
        case Easing::InElastic:
            // The shift by a quarter period makes the sine -1 at t = 1, so the curve ends on 1.
            return t > 0 ? -std::exp2(10 * (t - 1)) * std::sin((t - 1 - elasticPeriod / 4) * 2 * kPi / elasticPeriod)
                         : 0;
        case Easing::InBack:
            // Dips below 0 first, by about a tenth with the default overshoot.
            return t * t * ((overshoot + 1) * t - overshoot);
        case Easing::InBounce:
            return 1 - OutBounce(1 - t);
        case Easing::InFlash:
            return t * (1 - std::cos(3 * kPi * t)) / 2;
        default:
            return t;
    }
}

}  // namespace

float Ease(Easing easing, float t, float overshoot) {
    // Written as a negation so that NaN gives 0 as well.
    if (!(t > 0)) return 0;
    if (t >= 1) return 1;
    int number = static_cast<int>(easing);
    if (number <= 0 || number > static_cast<int>(Easing::InOutFlash)) number = static_cast<int>(Easing::OutQuad);
    if (easing == Easing::Linear) return t;
    if (easing == Easing::Flash) return (1 - std::cos(3 * kPi * t)) / 2;

    // Families are threes: in, out, in-out. The flashes have one more before them.
    const int first = number > static_cast<int>(Easing::Flash)
                          ? static_cast<int>(Easing::InFlash)
                          : number - (number - static_cast<int>(Easing::InSine)) % 3;
    // OutCubic is 9: (9 - 2) % 3 = 1, so the family is 8, InCubic, and the form is 1, "out".
    const auto family = static_cast<Easing>(first);
    constexpr float kPeriod = 0.3f;
    switch (number - first) {
        case 0:
            return In(family, t, overshoot, kPeriod);
        case 1:
            return 1 - In(family, 1 - t, overshoot, kPeriod);
        default:
            // Half as long, each half swings wider.
            overshoot *= 1.525f;
            if (t < 0.5f) return In(family, 2 * t, overshoot, kPeriod * 1.5f) / 2;
            // InOutQuad at 0.75: 1 - 0.5 * 0.5 / 2 = 0.875.
            return 1 - In(family, 2 - 2 * t, overshoot, kPeriod * 1.5f) / 2;
    }
}

}  // namespace quenrel

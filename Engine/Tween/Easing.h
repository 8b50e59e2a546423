// How a change spreads over its time.
#pragma once

namespace quenrel {

// The numbers are stored in drawings' animation plans.
enum class Easing {
    Default = 0,  // out-quad, like every number that isn't here
    Linear = 1,
    InSine = 2,
    OutSine,
    InOutSine,
    InQuad = 5,
    OutQuad,
    InOutQuad,
    InCubic = 8,
    OutCubic,
    InOutCubic,
    InQuart = 11,
    OutQuart,
    InOutQuart,
    InQuint = 14,
    OutQuint,
    InOutQuint,
    InExpo = 17,
    OutExpo,
    InOutExpo,
    InCirc = 20,
    OutCirc,
    InOutCirc,
    InElastic = 23,
    OutElastic,
    InOutElastic,
    InBack = 26,
    OutBack,
    InOutBack,
    InBounce = 29,
    OutBounce,
    InOutBounce,
    Flash = 32,  // there, back and there again; growing, fading, or both
    InFlash,
    OutFlash,
    InOutFlash,
};

inline constexpr float kBackOvershoot = 1.70158f;

// t in 0..1, where 0 gives 0 and 1 gives 1. The overshoot counts for the back easings only.
float Ease(Easing easing, float t, float overshoot = kBackOvershoot);

}  // namespace quenrel

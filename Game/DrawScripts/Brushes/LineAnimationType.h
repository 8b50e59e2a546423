// How a finished stroke keeps moving. Stored with saved strokes: the values stay as they are.
#pragma once

namespace quenrel {

enum class LineAnimationType {
    None = 0,
    PulseWidth = 1,
    WobbleForm = 2,
    LightningForkLine = 3,
    TextureFlow = 4,
    Flicker = 5,
    WaveAnimator = 6,
};

}  // namespace quenrel

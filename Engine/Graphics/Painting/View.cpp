#include "Engine/Graphics/Painting/View.h"

namespace quenrel {

Rect View::ToPixels(const Bounds& world) const {
    if (world.IsEmpty()) return {};
    const Bounds clip = world.Transformed(toClip);
    // What reaches beyond all measure is cut: a rectangle of floats would lose its near side.
    auto toPixel = [](float at, int size) {
        return (std::clamp(at, -99.0f, 99.0f) + 1) * static_cast<float>(size) / 2;
    };
    return Rect::Between({toPixel(clip.min.x, width) - 1, toPixel(clip.min.y, height) - 1},
                         {toPixel(clip.max.x, width) + 1, toPixel(clip.max.y, height) + 1});
}

View View::Widened(float factor) const {
    return {Mat4::Pose({}, {}, {1 / factor, 1 / factor, 1}) * toClip, width, height};
}

}  // namespace quenrel

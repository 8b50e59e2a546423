/*
 * Turns world bounds into a pixel rectangle and derives views that take in more of the world.
 */
#include "Engine/Graphics/View.h"

namespace quenrel {

Rect View::ToPixels(const Bounds& world) const {
    if (world.IsEmpty()) return {};
    const Bounds clip = world.Transformed(toClip);
    const Vec2 half{static_cast<float>(width) / 2, static_cast<float>(height) / 2};
    // Clip space runs from -1 to 1: at width 800, clip x 0.5 becomes 1.5 * 400 = 600.
    const Vec2 min = (clip.min.XY() + Vec2{1, 1}) * half, max = (clip.max.XY() + Vec2{1, 1}) * half;
    return Rect::Between(min - Vec2{1, 1}, max + Vec2{1, 1});
}

View View::Widened(float factor) const {
    // Scales after the projection: with factor 2, what was at clip 2 comes to the edge at 1.
    return {Mat4::Pose({}, {}, {1 / factor, 1 / factor, 1}) * toClip, width, height};
}

}  // namespace quenrel

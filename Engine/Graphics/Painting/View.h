// How a camera sees the world on a picture of a certain size.
#pragma once

#include "Engine/Base/Math.h"

namespace quenrel {

struct View {
    Mat4 toClip;  // from the world
    int width = 0, height = 0;

    bool operator==(const View&) const = default;
    Rect All() const { return {0, 0, static_cast<float>(width), static_cast<float>(height)}; }
    float PixelsPerUnit() const { return toClip.Direction({0, 1, 0}).Length() * static_cast<float>(height) / 2; }
    // Where something is on the picture, with the pixel into which its smooth edges reach.
    Rect ToPixels(const Bounds& world) const;
    // The same picture of a larger part of the world.
    View Widened(float factor) const;
};

}  // namespace quenrel

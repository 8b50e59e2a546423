// Draws what a camera sees of the world.
#pragma once

#include <span>

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Renderer.h"

namespace quenrel {

class WorldPainter {
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);
    static void Capture(const Camera& camera, const Surface& surface);
    static void Paint();
};

}  // namespace quenrel

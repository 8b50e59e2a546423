// Draws all canvases over the world, in their order.
#pragma once

namespace quenrel {

struct UiPainter {
    static void Paint();
};

}  // namespace quenrel

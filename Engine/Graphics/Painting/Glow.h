// Light that spreads from colours above 1: a narrow halo close to the line and a wide, soft one around it.
#pragma once

#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/View.h"

namespace quenrel {

class Glow {
public:
    // Where the picture of the world goes that is to shine, in half-float colours.
    Surface& World(const View& view);
    // How far a change of the world can be seen, in pixels.
    float Reach(const View& view) const;
    // After the world was drawn anew in some parts: their light.
    void Update(const View& view, const Rect& part);
    // World and light, onto the present target.
    void Paint(const Rect& part);

private:
    std::unique_ptr<Surface> _world;
    // Ever smaller and more blurred; each blur takes two passes.
    std::unique_ptr<Surface> _bright, _across, _narrow, _wideAcross, _wide, _shade;
};

}  // namespace quenrel

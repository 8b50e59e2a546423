// The drawing side of the overlay.
#pragma once

#include "Engine/Graphics/Painting/Damage.h"

namespace quenrel {

struct OverlayPainter {
    // What differs from the last frame. Once a frame, before painting.
    static void AddChanges(Damage& damage);
    // Into the present target, and only there.
    static void Paint(const Rect& part);
    static void Stop();  // forgets all of it
};

}  // namespace quenrel

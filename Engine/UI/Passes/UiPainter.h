// Hands everything that is seen of the UI to the overlay, canvas by canvas in their order, whenever something changed.
#pragma once

namespace quenrel {

class Graphic;

struct UiPainter {
    static void Paint();

private:
    struct Walker;
    static void Collect(float scale);
    static bool Refresh(float scale);
    static bool FillMesh(Graphic& graphic, float scale);
    static bool ShiftsChanged();
};

}  // namespace quenrel

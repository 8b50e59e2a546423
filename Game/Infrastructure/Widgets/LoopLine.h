// The broad line that wanders across a screen's backdrop. A picture of it would be as large as the screen, and would
// have to be drawn and uploaded each time that a screen opens.
#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

class LoopLine : public Graphic {
public:
    // Bézier curves, from the rectangle's lower left corner: a point, then two handles and the next point, and so on.
    std::vector<Vec2> way;
    float width = 64;
    FIELDS(way, width, _color)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
};

}  // namespace quenrel

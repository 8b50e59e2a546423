#pragma once

#include "Engine/UI/Graphic.h"

namespace quenrel {

// A room full of light and confetti around a finished picture. It lies over the canvas and has an opening in its
// middle.
class PictureRoom : public Graphic {
public:
    Vec2 opening{860, 740};
    float radius = 60, line = 8, pool = 14;
    Color paint, ray;
    int rays = 13;
    FIELDS(opening, radius, line, pool, paint, ray, rays)

protected:
    void Fill(UiMesh& mesh, float pixelsPerUnit) override;
    bool LooksDifferent() const override { return _filledOpening != opening; }

private:
    void AddSector(UiMesh& mesh, float from, float to, int steps, Color color, bool isRay) const;
    void AddConfetti(UiMesh& mesh) const;

    Vec2 _filledOpening;
};

}  // namespace quenrel

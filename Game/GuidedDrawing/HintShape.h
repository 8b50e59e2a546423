// A shape to colour in, as triangles: its area, and a band along its edge.
#pragma once

#include "Engine/Spline/Spline.h"
#include "Game/GuidedDrawing/IHintReferenceSource.h"

namespace quenrel {

struct HintShape {
    std::shared_ptr<const HintMesh> fill;  // both none when there is no area
    std::shared_ptr<const HintMesh> outline;

    // From any thread.
    static HintShape Of(const Spline& spline, float outlineThickness);
};

}  // namespace quenrel

// A shape to colour in, as triangles: its area, and a band along its edge.
#pragma once

#include "Engine/Spline/Spline.h"
#include "Game/GuidedDrawing/Hints/IHintReferenceSource.h"

namespace quenrel {

struct HintShape {
    std::shared_ptr<const HintMesh> fill;  // both none when there is no area
    std::shared_ptr<const HintMesh> outline;

    // From any thread. Where the shape goes on in another one of its step it has no edge: an area around a hole is made
    // of several shapes, and their seams are nothing to stop at.
    static HintShape Of(const Spline& spline, float outlineThickness, std::span<const Spline> allShapes = {});
};

}  // namespace quenrel

// Gives a stroke object the look of a line type.
#pragma once

#include "Engine/Base/Color.h"

namespace quenrel {

class MeshStroke;
class Renderer;
struct LineRuntimeSettings;

struct MeshStrokeAppearanceApplier {
    static void Apply(MeshStroke* stroke, const LineRuntimeSettings& settings, int sortingOrder);
    // A stroke carries its colour in its vertices, so the material's own must not tint it. Neon shines in it too.
    static void SetColor(Renderer& renderer, Color color, bool neon);
};

}  // namespace quenrel

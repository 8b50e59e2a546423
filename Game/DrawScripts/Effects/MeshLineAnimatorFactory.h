// Gives a finished stroke the effect that its line type asks for.
#pragma once

namespace quenrel {

class MeshStroke;
struct LineRuntimeSettings;

struct MeshLineAnimatorFactory {
    static void Attach(MeshStroke* stroke, const LineRuntimeSettings& settings);
};

}  // namespace quenrel

// What hints look like.
#pragma once

#include <memory>

#include "Engine/Graphics/Material.h"

namespace quenrel {

// Shared by all hints, and kept by Material::Load. One that is missing is one log line, and the hint can't be seen.
struct HintRenderResources {
    static std::shared_ptr<Material> LineMaterial();
    static std::shared_ptr<Material> DotsMaterial();
    static std::shared_ptr<Material> MeshMaterial();
    static std::shared_ptr<Material> MarchingAntsMaterial();
};

}  // namespace quenrel

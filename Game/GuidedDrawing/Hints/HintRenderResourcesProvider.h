// What hints look like.
#pragma once

#include <memory>

#include "Engine/Graphics/Material.h"

namespace quenrel {

// Shared by all hints, and kept by Material::Load. One that is missing is one log line, and the hint can't be seen.
struct HintRenderResourcesProvider {
    static std::shared_ptr<Material> GetLineMaterial();
    static std::shared_ptr<Material> GetDotsMaterial();
    static std::shared_ptr<Material> GetMeshMaterial();
    static std::shared_ptr<Material> GetMarchingAntsMaterial();
};

}  // namespace quenrel

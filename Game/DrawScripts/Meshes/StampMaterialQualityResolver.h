// Gives weak devices small stamp textures, where there are some.
#pragma once

#include <memory>

#include "Engine/Graphics/Material.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

struct StampMaterialQualityResolver {
    // The material to draw with on this device: the given one, or a copy of it that all its strokes share.
    static std::shared_ptr<Material> Resolve(const std::shared_ptr<Material>& source, LineDrawnType lineType);
    static void ClearCache();
};

// The property that holds a material's picture, "" when it has none.
std::string_view MainTextureProperty(const Material& material);

}  // namespace quenrel

#include "Game/DrawScripts/Meshes/StampMaterialQualityResolver.h"

#include <map>

#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

using Key = std::pair<std::shared_ptr<Material>, std::shared_ptr<Texture>>;
std::map<Key, std::shared_ptr<Material>> gLowMaterials;

}  // namespace

std::string_view MainTextureProperty(const Material& material) {
    for (const std::string_view property : {"_BaseMap", "_MainTex"}) {
        if (material.Has(property)) return material.GetTexture(property) ? property : "";
    }
    return "";
}

std::shared_ptr<Material> StampMaterialQualityResolver::Resolve(const std::shared_ptr<Material>& source,
                                                                LineDrawnType lineType) {
    if (!source || lineType == LineDrawnType::StampHighlighter) return source;
    if (DevicePerformanceManager::ActiveLevel() != PerformanceLevel::Low) return source;
    const std::string_view property = MainTextureProperty(*source);
    if (property.empty()) return source;
    const auto low = Texture::Load("Pencil Stamps/" + source->GetTexture(property)->Name() + "_Low");
    if (!low) return source;
    std::shared_ptr<Material>& material = gLowMaterials[{source, low}];
    if (!material) {
        material = source->Clone();
        material->SetName(source->Name() + "_LowRuntime");
        material->SetTexture(property, low);
    }
    return material;
}

void StampMaterialQualityResolver::ClearCache() { gLowMaterials.clear(); }

}  // namespace quenrel

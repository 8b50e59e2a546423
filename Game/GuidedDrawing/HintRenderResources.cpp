/*
 * Looks up the materials for hints by fixed keys, all through one helper that logs a key without a
 * material.
 */
#include "Game/GuidedDrawing/HintRenderResources.h"

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

// A missing material is logged and still returned as null, so the caller has to expect that. Each
// call asks Material::Load again.
std::shared_ptr<Material> Load(const char* key) {
    std::shared_ptr<Material> material = Material::Load(key);
    if (!material) LogError(std::string("HintRenderResources: ") + key + " is missing.");
    return material;
}

}  // namespace

std::shared_ptr<Material> HintRenderResources::LineMaterial() { return Load("Render/HintLine"); }
std::shared_ptr<Material> HintRenderResources::DotsMaterial() { return Load("Render/HintDots"); }
std::shared_ptr<Material> HintRenderResources::MeshMaterial() { return Load("Render/HintFill"); }
std::shared_ptr<Material> HintRenderResources::MarchingAntsMaterial() { return Load("Render/MarchingAnts"); }

}  // namespace quenrel

/*
 * Hands out the materials for hints by fixed keys, with one helper that does the loading and logs
 * what is missing.
 */
#include "Game/GuidedDrawing/Hints/HintRenderResourcesProvider.h"

#include "Engine/Base/Log.h"

namespace quenrel {

namespace {

// The log line names the material by its use instead of its key. Null is passed on to the caller,
// and nothing is remembered here, so a later call tries again and logs again.
std::shared_ptr<Material> Load(const char* key, const char* what) {
    std::shared_ptr<Material> material = Material::Load(key);
    if (!material) LogError(std::string("HintRenderResourcesProvider: ") + what + " material is missing.");
    return material;
}

}  // namespace

std::shared_ptr<Material> HintRenderResourcesProvider::GetLineMaterial() { return Load("Render/HintLine", "Line"); }
std::shared_ptr<Material> HintRenderResourcesProvider::GetDotsMaterial() { return Load("Render/HintDots", "Dots"); }
std::shared_ptr<Material> HintRenderResourcesProvider::GetMeshMaterial() { return Load("Render/HintFill", "Mesh"); }
std::shared_ptr<Material> HintRenderResourcesProvider::GetMarchingAntsMaterial() {
    return Load("Render/MarchingAnts", "Marching Ants");
}

}  // namespace quenrel

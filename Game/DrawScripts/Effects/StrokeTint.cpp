/*
 * Finds the property that a material is tinted by and reads its value, asking the renderer's own
 * properties first, then its first material, and falling back to white.
 */
#include "Game/DrawScripts/Effects/StrokeTint.h"

#include "Engine/Graphics/Renderer.h"

namespace quenrel {

std::string_view TintProperty(const Material* material) {
    for (const std::string_view property : {"_BaseColor", "_Color"}) {
        if (material && material->Has(property)) return property;
    }
    return "";
}

Color TintOf(const Renderer& renderer, std::string_view property) {
    // kClear counts as not set, so the next source is asked.
    const auto isSet = [](const std::optional<Color>& color) { return color && *color != kClear; };
    if (const auto own = renderer.Properties().GetColor(property); isSet(own)) return *own;
    if (renderer.Materials().empty() || !renderer.Materials().front()) return kWhite;
    const auto shared = renderer.Materials().front()->GetColor(property);
    return isSet(shared) ? *shared : kWhite;
}

}  // namespace quenrel

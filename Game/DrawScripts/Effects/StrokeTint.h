// The colour by which a material tints whatever it draws, for effects that darken or fade a stroke without building it
// anew.
#pragma once

#include <string_view>

#include "Engine/Base/Color.h"

namespace quenrel {

class Material;
class Renderer;

// "_BaseColor" or "_Color", whichever the material has; "" for none.
std::string_view TintProperty(const Material* material);
// What the renderer is tinted with at present, white when that says nothing.
Color TintOf(const Renderer& renderer, std::string_view property);

}  // namespace quenrel

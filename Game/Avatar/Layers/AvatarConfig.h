#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"

namespace quenrel {

class Sprite;

struct AvatarLayerConfig {
    std::string Alias;     // of the layer
    std::string OptionId;  // empty: the layer's own choice
    std::string ColorId;
    FIELDS(Alias, OptionId, ColorId)
};

// How a player looks: one choice for each layer.
struct AvatarConfig {
    int Version = 1;
    std::vector<AvatarLayerConfig> Layers;
    FIELDS(Version, Layers)
};

}  // namespace quenrel

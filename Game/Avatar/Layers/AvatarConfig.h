// How a player looks: one choice for each layer. Ids are compared exactly, once the blanks around them are gone.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

struct AvatarLayerConfig {
    std::string Alias;     // of the layer
    std::string OptionId;  // empty: nothing, or the layer's own choice where there must be something
    std::string ColorId;   // empty: the layer's own choice
    bool operator==(const AvatarLayerConfig&) const = default;
    FIELDS(Alias, OptionId, ColorId)
};

struct AvatarConfig {
    int Version = 1;
    std::vector<AvatarLayerConfig> Layers;
    bool operator==(const AvatarConfig&) const = default;
    FIELDS(Version, Layers)

    bool IsEmpty() const { return Layers.empty(); }
    const AvatarLayerConfig* FindLayer(std::string_view alias) const;
    std::string GetOptionId(std::string_view alias) const;  // both are empty for a layer without an entry
    std::string GetColorId(std::string_view alias) const;
    // Without a colour the layer keeps the one it has.
    void SetLayer(std::string_view alias, std::string_view optionId, std::optional<std::string_view> colorId = {});
    void SetColor(std::string_view alias, std::string_view colorId);

    // As it is stored and sent: of version 1 at least, all ids trimmed, no entry without an alias.
    AvatarConfig Tidied() const;
};

}  // namespace quenrel

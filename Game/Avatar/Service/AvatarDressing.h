// Choices from the catalogue, put on an avatar.
#pragma once

#include "Game/Avatar/Layers/AvatarConfig.h"
#include "Game/Avatar/Service/AvatarRuntimeCatalog.h"

namespace quenrel {

struct AvatarDressing {
    const AvatarRuntimeCatalog& catalog;
    AvatarConfig& config;

    // Gives every layer an entry with a colour, and with an option unless it may have none.
    void EnsureDefaults() const;
    void ApplyDefaults() const;  // every layer's default option, and then every category's default group

    std::string WornOptionId(const AvatarRuntimeLayer& layer) const;
    bool MatchesGroup(const AvatarRuntimePartGroup& group) const;
    void SetLayerOptionPreserveColor(const AvatarRuntimeLayer& layer, std::string_view optionId) const;
    void ApplyGroup(const AvatarRuntimePartGroup& group) const;

    // Something of every category, one colour for all the hair and one for the clothes. Extras are what a layer may do
    // without: a hat, glasses. With All, only a blank among its options leaves it empty.
    enum class Extras { Some, All };
    void Randomize(Extras extras) const;
};

}  // namespace quenrel

/*
 * Looks up and changes the entries of an avatar's layers by alias. Changes go through SetLayer,
 * which trims what it stores and replaces the entry or appends one.
 */
#include "Game/Avatar/Layers/AvatarConfig.h"

#include <algorithm>

#include "Engine/Base/Text.h"

namespace quenrel {

const AvatarLayerConfig* AvatarConfig::FindLayer(std::string_view alias) const {
    // Only the alias asked for is trimmed here. A stored one with blanks around it isn't found
    // until Tidied has cleaned it, and of two equal ones the first wins.
    const auto found = std::ranges::find(Layers, Trim(alias), &AvatarLayerConfig::Alias);
    return IsBlank(alias) || found == Layers.end() ? nullptr : &*found;
}

std::string AvatarConfig::GetOptionId(std::string_view alias) const {
    const AvatarLayerConfig* layer = FindLayer(alias);
    return layer ? layer->OptionId : "";
}

std::string AvatarConfig::GetColorId(std::string_view alias) const {
    const AvatarLayerConfig* layer = FindLayer(alias);
    return layer ? layer->ColorId : "";
}

void AvatarConfig::SetLayer(std::string_view alias, std::string_view optionId,
                            std::optional<std::string_view> colorId) {
    if (IsBlank(alias)) return;
    // Copied in full before the list is touched: the arguments may point into an entry that is
    // about to be replaced or moved as the list grows.
    AvatarLayerConfig entry{std::string(Trim(alias)), std::string(Trim(optionId)),
                            colorId ? std::string(Trim(*colorId)) : GetColorId(alias)};
    const auto found = std::ranges::find(Layers, entry.Alias, &AvatarLayerConfig::Alias);
    (found == Layers.end() ? Layers.emplace_back() : *found) = std::move(entry);
}

// For a layer without an entry this adds one with an empty option.
void AvatarConfig::SetColor(std::string_view alias, std::string_view colorId) {
    SetLayer(alias, GetOptionId(alias), colorId);
}

AvatarConfig AvatarConfig::Tidied() const {
    // Version 0 or less becomes 1. The order of the entries stays, and so do duplicates.
    AvatarConfig tidy{std::max(Version, 1), {}};
    for (const auto& [alias, optionId, colorId] : Layers) {
        if (IsBlank(alias)) continue;
        tidy.Layers.push_back({std::string(Trim(alias)), std::string(Trim(optionId)), std::string(Trim(colorId))});
    }
    return tidy;
}

}  // namespace quenrel

/*
 * Writes options and colours from the catalogue into the avatar it refers to. EnsureDefaults only
 * fills gaps, ApplyDefaults starts over, and Randomize draws something for each visible category.
 * Apart from ApplyDefaults, they set options through SetLayerOptionPreserveColor, so changing a
 * part doesn't lose its colour. Aliases that the catalogue doesn't know are skipped.
 */
#include "Game/Avatar/Service/AvatarDressing.h"

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

template <class T>
const T& AnyOf(const std::vector<T>& list) {
    // The list must not be empty; each caller checks that first.
    return list[static_cast<size_t>(Random::Range(0, static_cast<int>(list.size())))];
}

std::string ResolveDefaultOptionId(const AvatarRuntimeLayer& layer) {
    if (!IsBlank(layer.DefaultOptionId)) return layer.DefaultOptionId;
    // With no default set, a layer that must have something takes its first option; one that may
    // be empty, or has no options, gets "".
    return layer.AllowNone || layer.Options.empty() ? "" : layer.Options.front().Id;
}

// Blanks are for those who want all extras: a new player's layers stay empty by ChanceOfNone alone.
std::vector<std::string_view> OptionIds(const AvatarRuntimeLayer& layer, AvatarDressing::Extras extras) {
    std::vector<std::string_view> ids;
    for (const AvatarRuntimeOption& option : layer.Options) {
        if (extras == AvatarDressing::Extras::All || !IsBlank(option.Id)) ids.push_back(option.Id);
    }
    return ids;
}

// For a layer that may be empty.
float ChanceOfNone(const AvatarRuntimeLayer& layer, AvatarDressing::Extras extras) {
    // With options the chance is 0, and an empty layer comes only from drawing a blank: one blank
    // among four options makes it one in four. Without options, a layer that isn't emptied here is
    // left as it was.
    if (extras == AvatarDressing::Extras::All) return layer.Options.empty() ? 0.2f : 0;
    if (layer.Options.empty()) return 1;
    const std::string_view alias = Trim(layer.Alias);
    // These are chances of going without: at 0.65 an accessory is worn about 35 times in 100.
    if (alias == "Accessory_1" || alias == "Accessory_2") return 0.65f;
    if (alias == "Outerwear") return 0.5f;
    if (alias == "Hair_Tied_Left" || alias == "Hair_Tied_Right") return 0.75f;
    return 0.25f;
}

void ApplyRandomPaletteColor(const AvatarRuntimeCatalog& catalog, AvatarConfig& config, std::string_view paletteId) {
    const AvatarRuntimePalette* palette = catalog.FindPalette(paletteId);
    if (!palette || palette->Colors.empty()) return;
    // Drawn once, before the loop, so that all layers of the palette get the same colour. A blank
    // id leaves their colours alone.
    const std::string& colorId = AnyOf(palette->Colors).Id;
    if (IsBlank(colorId)) return;
    for (const AvatarRuntimeLayer& layer : catalog.Layers) {
        if (layer.Tintable && layer.PaletteId == paletteId) config.SetColor(layer.Alias, colorId);
    }
}

}  // namespace

void AvatarDressing::EnsureDefaults() const {
    for (const AvatarRuntimeLayer& layer : catalog.Layers) {
        const std::string chosen = config.GetOptionId(layer.Alias);
        // Written even if the option stays the same, since this also gives the layer its default
        // colour when it has none. An empty layer that may be empty stays so.
        SetLayerOptionPreserveColor(layer,
                                    IsBlank(chosen) && !layer.AllowNone ? ResolveDefaultOptionId(layer) : chosen);
    }
}

void AvatarDressing::ApplyDefaults() const {
    for (const AvatarRuntimeLayer& layer : catalog.Layers) {
        config.SetLayer(layer.Alias, ResolveDefaultOptionId(layer), catalog.GetLayerDefaultColorId(layer));
    }
    // Groups come after the single layers because they overrule their options. The colours set
    // above are kept.
    for (const AvatarRuntimeCategory& category : catalog.Categories) {
        if (!category.HasGroups()) continue;
        const std::string& id = IsBlank(category.DefaultGroupId) ? category.GroupIds.front() : category.DefaultGroupId;
        if (const AvatarRuntimePartGroup* group = catalog.FindGroup(id)) ApplyGroup(*group);
    }
}

std::string AvatarDressing::WornOptionId(const AvatarRuntimeLayer& layer) const {
    // Only reads: a blank on a layer that can't be empty counts as its default, without being
    // stored.
    const std::string chosen = config.GetOptionId(layer.Alias);
    return IsBlank(chosen) && !layer.AllowNone ? layer.DefaultOptionId : chosen;
}

bool AvatarDressing::MatchesGroup(const AvatarRuntimePartGroup& group) const {
    return std::ranges::all_of(group.Layers, [this](const AvatarRuntimePartGroupLayer& entry) {
        const AvatarRuntimeLayer* layer = catalog.FindLayer(entry.LayerAlias);
        // A layer missing from the catalogue can't spoil the match, just as ApplyGroup passes over
        // it. A group without entries matches every avatar.
        return !layer || WornOptionId(*layer) == Trim(entry.OptionId);
    });
}

void AvatarDressing::SetLayerOptionPreserveColor(const AvatarRuntimeLayer& layer, std::string_view optionId) const {
    // The colour is read before SetLayer overwrites the entry.
    const std::string colorId = config.GetColorId(layer.Alias);
    config.SetLayer(layer.Alias, optionId, IsBlank(colorId) ? catalog.GetLayerDefaultColorId(layer) : colorId);
}

void AvatarDressing::ApplyGroup(const AvatarRuntimePartGroup& group) const {
    // Layers the group doesn't name keep what they have.
    for (const auto& [alias, optionId] : group.Layers) {
        if (const AvatarRuntimeLayer* layer = catalog.FindLayer(alias)) SetLayerOptionPreserveColor(*layer, optionId);
    }
}

void AvatarDressing::Randomize(Extras extras) const {
    for (const AvatarRuntimeCategory& category : catalog.Categories) {
        if (!category.VisibleInEditor) continue;
        if (category.HasGroups()) {
            const auto groups = catalog.GroupsOf(category);
            // The groups found in the catalogue can be none even if the category names some; its
            // layers then stay as they are.
            if (!groups.empty()) ApplyGroup(*AnyOf(groups));
        } else if (const AvatarRuntimeLayer* layer = catalog.GetFirstEditableLayer(category)) {
            // A category without groups changes only its first editable layer.
            const std::vector<std::string_view> ids = OptionIds(*layer, extras);
            if (layer->AllowNone && Random::Value() < ChanceOfNone(*layer, extras)) {
                SetLayerOptionPreserveColor(*layer, "");
            } else if (!ids.empty()) {
                SetLayerOptionPreserveColor(*layer, AnyOf(ids));
            }
        }
    }
    // This goes over all tintable layers of the palette, so those of hidden categories change
    // colour too and still match.
    ApplyRandomPaletteColor(catalog, config, HairPaletteId);
    ApplyRandomPaletteColor(catalog, config, ClothesPaletteId);
}

}  // namespace quenrel

/*
 * Answers the editor's questions about the catalogue and the draft, and carries out its changes. A
 * category works in one of two ways: with groups a choice dresses several layers together, without
 * them it sets the first editable layer alone. Questions about the draft go through EnsureDraft
 * and leave the edit state alone, while changes go through EnsureEdit, which starts an edit when
 * needed, and raise DraftChanged once they are made. Colours are handled apart, for hair and
 * clothes only, over all the layers that a Colouring gathers.
 */
#include "Engine/Base/Text.h"
#include "Game/Avatar/Service/AvatarService.h"

namespace quenrel {

namespace {

template <class Entry>
std::string TitleOf(const Entry& entry) {
    return IsBlank(entry.DisplayName) ? entry.Id : entry.DisplayName;
}

// Whether the category has a say over the layer. One with groups is judged by the layers of its
// groups alone; its own LayerAliases aren't looked at.
bool Edits(const AvatarRuntimeCatalog& catalog, const AvatarRuntimeCategory& category, std::string_view alias) {
    if (!category.HasGroups()) return std::ranges::count(category.LayerAliases, alias, Trim) > 0;
    return std::ranges::any_of(catalog.GroupsOf(category), [alias](const AvatarRuntimePartGroup* group) {
        return std::ranges::any_of(group->Layers,
                                   [alias](const auto& entry) { return Trim(entry.LayerAlias) == alias; });
    });
}

// The colours that a category offers, and the layers that take them, from the back.
struct Colouring {
    // Refers into the catalogue, so a Colouring mustn't outlive it.
    const AvatarRuntimePalette& palette;
    std::vector<const AvatarRuntimeLayer*> layers;
};

// The hair's colour is that of all hair, whichever category it is chosen in.
std::optional<Colouring> ColouringOf(const AvatarRuntimeCatalog& catalog, std::string_view categoryId) {
    const bool isHair = Trim(categoryId) == IAvatarService::HairStyleCategoryId;
    if (!isHair && Trim(categoryId) != IAvatarService::ClothesCategoryId) return {};
    const AvatarRuntimePalette* palette = catalog.FindPalette(isHair ? HairPaletteId : ClothesPaletteId);
    if (!palette || palette->Colors.empty()) return {};
    const AvatarRuntimeCategory* category = catalog.FindCategory(categoryId);
    Colouring colouring{*palette, {}};
    for (const AvatarRuntimeLayer* layer : catalog.LayersFromTheBack()) {
        if (!layer->Tintable || layer->PaletteId != palette->Id || IsBlank(layer->Alias)) continue;
        // Hair takes every fitting layer, even one that no category lists. Clothes take only those
        // that their category edits, so none if the category is missing.
        if (isHair || (category && Edits(catalog, *category, layer->Alias))) colouring.layers.push_back(layer);
    }
    return colouring.layers.empty() ? std::nullopt : std::optional(colouring);
}

// The colour of a layer that is worn counts before that of an empty one.
std::string FindFirstColorId(const AvatarConfig& config, const Colouring& colouring) {
    // The first pass looks at worn layers only. With red on an empty back layer and blue on a worn
    // front one the result is blue; were both empty, the second pass would give red. A layer
    // without AllowNone counts as worn whatever the config says.
    for (const bool onlyWorn : {true, false}) {
        for (const AvatarRuntimeLayer* layer : colouring.layers) {
            const bool isWorn = !layer->AllowNone || !IsBlank(config.GetOptionId(layer->Alias));
            std::string colorId = config.GetColorId(layer->Alias);
            if ((isWorn || !onlyWorn) && !IsBlank(colorId)) return colorId;
        }
    }
    return "";
}

}  // namespace

std::vector<AvatarEditableCategory> AvatarService::GetEditableCategories() {
    std::vector<AvatarEditableCategory> categories;
    for (const AvatarRuntimeCategory& category : GetCatalog().Categories) {
        if (!category.VisibleInEditor || IsBlank(category.Id)) continue;
        categories.push_back({category.Id, TitleOf(category), _spriteLoader->LoadSprite(category.IconPath)});
    }
    return categories;
}

std::vector<AvatarOptionInfo> AvatarService::GetOptions(const std::string& categoryId) {
    const AvatarRuntimeCategory* category = GetCatalog().FindCategory(categoryId);
    if (!category) return {};
    return category->HasGroups() ? GetGroupOptions(*category) : GetLayerOptions(*category);
}

std::shared_ptr<Sprite> AvatarService::ThumbnailOf(const AvatarRuntimeOption& option) {
    return _spriteLoader->LoadSprite(IsBlank(option.ThumbnailPath) ? option.SpritePath : option.ThumbnailPath);
}

std::vector<AvatarOptionInfo> AvatarService::GetGroupOptions(const AvatarRuntimeCategory& category) {
    const AvatarDressing draft = EnsureDraft();
    const AvatarRuntimeCatalog& catalog = draft.catalog;
    std::vector<AvatarOptionInfo> options;
    for (const AvatarRuntimePartGroup* group : catalog.GroupsOf(category)) {
        AvatarOptionInfo info{category.Id, group->Id, TitleOf(*group), _spriteLoader->LoadSprite(group->ThumbnailPath)};
        for (const auto& [alias, optionId] : group->Layers) {
            const AvatarRuntimeLayer* layer = catalog.FindLayer(alias);
            // A blank id means that the group leaves this layer empty, so there is nothing to draw
            // for it.
            const AvatarRuntimeOption* option = layer && !IsBlank(optionId) ? layer->FindOption(optionId) : nullptr;
            if (!option) continue;
            // A group without a picture of its own borrows one from the first of its options that
            // has one.
            if (!info.Thumbnail) info.Thumbnail = ThumbnailOf(*option);
            if (std::shared_ptr<Sprite> sprite = _spriteLoader->LoadSprite(option->SpritePath)) {
                const Color color = catalog.ResolveLayerColor(*layer, *option, draft.config.GetColorId(alias));
                info.PreviewLayers.push_back({layer->Alias, std::move(sprite), color});
            }
        }
        // A group may list its layers in any order, but the parts go from the back to the front,
        // as in BuildLayerSprites. FindLayer can't give null here, as each part's alias comes from
        // a layer that it found above.
        std::ranges::sort(info.PreviewLayers, {},
                          [&](const AvatarLayerSprite& part) { return catalog.FindLayer(part.Alias)->SortingOrder; });
        options.push_back(std::move(info));
    }
    return options;
}

std::vector<AvatarOptionInfo> AvatarService::GetLayerOptions(const AvatarRuntimeCategory& category) {
    const AvatarRuntimeLayer* layer = GetCatalog().GetFirstEditableLayer(category);
    if (!layer) return {};
    std::vector<AvatarOptionInfo> options;
    // SetDraftOption gets this empty id when the player chooses nothing. Options with a blank id
    // are skipped below, so it can't appear twice.
    if (layer->AllowNone) options.push_back({category.Id, "", "None", nullptr, true});
    for (const AvatarRuntimeOption& option : layer->Options) {
        if (!IsBlank(option.Id)) options.push_back({category.Id, option.Id, TitleOf(option), ThumbnailOf(option)});
    }
    return options;
}

std::string AvatarService::GetDraftSelectedOptionId(const std::string& categoryId) {
    const AvatarDressing draft = EnsureDraft();
    const AvatarRuntimeCategory* category = draft.catalog.FindCategory(categoryId);
    if (!category) return "";
    if (!category->HasGroups()) {
        const AvatarRuntimeLayer* layer = draft.catalog.GetFirstEditableLayer(*category);
        return layer ? draft.WornOptionId(*layer) : "";
    }
    // The draft doesn't record which group was chosen, so the first one that matches what is worn
    // counts as selected. If none does, the category's default id is reported without being put
    // on.
    for (const AvatarRuntimePartGroup* group : draft.catalog.GroupsOf(*category)) {
        if (draft.MatchesGroup(*group)) return group->Id;
    }
    return IsBlank(category->DefaultGroupId) ? "" : category->DefaultGroupId;
}

// False for an unknown category or group and for what is worn already. No change is made then,
// though EnsureEdit may have begun an edit.
bool AvatarService::SetDraftOption(const std::string& categoryId, const std::string& optionId) {
    const AvatarDressing draft = EnsureEdit();
    const AvatarRuntimeCategory* category = draft.catalog.FindCategory(categoryId);
    if (!category) return false;
    if (category->HasGroups()) {
        const AvatarRuntimePartGroup* group = draft.catalog.FindGroup(optionId);
        if (!group || draft.MatchesGroup(*group)) return false;
        draft.ApplyGroup(*group);
    } else {
        const AvatarRuntimeLayer* layer = draft.catalog.GetFirstEditableLayer(*category);
        if (!layer || draft.WornOptionId(*layer) == Trim(optionId)) return false;
        draft.SetLayerOptionPreserveColor(*layer, optionId);
    }
    DraftChanged.Raise();
    return true;
}

std::vector<AvatarColorOptionInfo> AvatarService::GetColorOptionsForCategory(const std::string& categoryId) {
    const std::optional<Colouring> colouring = ColouringOf(GetCatalog(), categoryId);
    if (!colouring) return {};
    std::vector<AvatarColorOptionInfo> colors;
    for (const auto& [id, color] : colouring->palette.Colors) {
        if (!IsBlank(id)) colors.push_back({id, color});
    }
    return colors;
}

// Can't give -1: ColouringOf refuses an empty palette, and a blank or unknown colour counts as the
// first, index 0. A category without colours gives 0 as well.
int AvatarService::GetDraftColorVariantIndexForCategory(const std::string& categoryId) {
    const AvatarDressing draft = EnsureDraft();
    const std::optional<Colouring> colouring = ColouringOf(draft.catalog, categoryId);
    return colouring ? colouring->palette.IndexOf(FindFirstColorId(draft.config, *colouring)) : 0;
}

bool AvatarService::SetDraftColorVariantForCategory(const std::string& categoryId, int variantIndex) {
    const AvatarDressing draft = EnsureEdit();
    const std::optional<Colouring> colouring = ColouringOf(draft.catalog, categoryId);
    if (!colouring) return false;
    const std::vector<AvatarRuntimeColor>& colors = colouring->palette.Colors;
    // With 5 colours, -3 becomes 0 and 9 becomes 4. The negative must be dealt with before the
    // cast, or it would turn into a huge size_t and pick the last colour. The subtraction can't
    // wrap, since the palette has at least one colour here.
    const std::string& colorId = colors[std::min(static_cast<size_t>(std::max(variantIndex, 0)), colors.size() - 1)].Id;
    if (IsBlank(colorId)) return false;
    // A copy, because draft.config is the draft itself. Comparing the two afterwards tells whether
    // at least one layer took a new colour.
    const AvatarConfig before = draft.config;
    for (const AvatarRuntimeLayer* layer : colouring->layers) draft.config.SetColor(layer->Alias, colorId);
    if (draft.config == before) return false;
    DraftChanged.Raise();
    return true;
}

// Without categories the draft keeps its look. Otherwise DraftChanged is raised even if chance
// picks the same parts again.
void AvatarService::RandomizeDraft() {
    const AvatarDressing draft = EnsureEdit();
    if (draft.catalog.Categories.empty()) return;
    draft.Randomize(AvatarDressing::Extras::All);
    DraftChanged.Raise();
}

}  // namespace quenrel

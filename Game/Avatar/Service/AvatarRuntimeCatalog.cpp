/*
 * Looks up the parts of the catalogue by id and settles what a missing or blank id stands for. The
 * lookups share one linear search; options and colours add a fallback to it, while categories,
 * layers, groups and palettes give null. The pointers lead into the catalogue's own vectors, so
 * they hold only as long as those stay unchanged.
 */
#include "Game/Avatar/Service/AvatarRuntimeCatalog.h"

#include <algorithm>

#include "Engine/Base/Text.h"

namespace quenrel {

namespace {

// Trims the id that is asked for, not those in the list, and takes the first match. A blank id
// finds nothing, even where an entry has a blank id itself.
template <class T>
const T* Find(const std::vector<T>& list, std::string_view id, std::string T::* key = &T::Id) {
    const auto found = std::ranges::find(list, Trim(id), key);
    return IsBlank(id) || found == list.end() ? nullptr : &*found;
}

}  // namespace

// With AllowNone a miss means an empty layer. Without it, an unknown "x" in a layer with the
// options a and b and the default b gives b, or a if the default is missing too.
const AvatarRuntimeOption* AvatarRuntimeLayer::FindOption(std::string_view optionId) const {
    const AvatarRuntimeOption* option = Find(Options, optionId);
    if (option || AllowNone || Options.empty()) return option;
    option = Find(Options, DefaultOptionId);
    return option ? option : &Options.front();
}

const AvatarRuntimeColor* AvatarRuntimePalette::FindColor(std::string_view colorId) const {
    const AvatarRuntimeColor* color = Find(Colors, colorId);
    return color || Colors.empty() ? color : &Colors.front();
}

// The subtraction is valid because FindColor gives a pointer into Colors whenever there are any.
// An unknown id therefore has the index 0, not -1.
int AvatarRuntimePalette::IndexOf(std::string_view colorId) const {
    return Colors.empty() ? -1 : static_cast<int>(FindColor(colorId) - Colors.data());
}

const AvatarRuntimeCategory* AvatarRuntimeCatalog::FindCategory(std::string_view categoryId) const {
    return Find(Categories, categoryId);
}

const AvatarRuntimeLayer* AvatarRuntimeCatalog::FindLayer(std::string_view alias) const {
    return Find(Layers, alias, &AvatarRuntimeLayer::Alias);
}

const AvatarRuntimePartGroup* AvatarRuntimeCatalog::FindGroup(std::string_view groupId) const {
    return Find(Groups, groupId);
}

const AvatarRuntimePalette* AvatarRuntimeCatalog::FindPalette(std::string_view paletteId) const {
    return Find(Palettes, paletteId);
}

const AvatarRuntimeLayer* AvatarRuntimeCatalog::GetFirstEditableLayer(const AvatarRuntimeCategory& category) const {
    for (const std::string& alias : category.LayerAliases) {
        const AvatarRuntimeLayer* layer = FindLayer(alias);
        if (layer && layer->Editable) return layer;
    }
    return nullptr;
}

std::vector<const AvatarRuntimePartGroup*> AvatarRuntimeCatalog::GroupsOf(const AvatarRuntimeCategory& category) const {
    std::vector<const AvatarRuntimePartGroup*> groups;
    for (const std::string& id : category.GroupIds) {
        if (const AvatarRuntimePartGroup* group = FindGroup(id)) groups.push_back(group);
    }
    return groups;
}

// Sorts pointers, so the catalogue keeps its own order. Layers with an equal SortingOrder come in
// no promised order.
std::vector<const AvatarRuntimeLayer*> AvatarRuntimeCatalog::LayersFromTheBack() const {
    std::vector<const AvatarRuntimeLayer*> layers;
    for (const AvatarRuntimeLayer& layer : Layers) layers.push_back(&layer);
    std::ranges::sort(layers, {}, &AvatarRuntimeLayer::SortingOrder);
    return layers;
}

std::string AvatarRuntimeCatalog::GetLayerDefaultColorId(const AvatarRuntimeLayer& layer) const {
    if (!IsBlank(layer.DefaultColorId)) return layer.DefaultColorId;
    const AvatarRuntimePalette* palette = FindPalette(layer.PaletteId);
    return palette && !palette->Colors.empty() ? palette->Colors.front().Id : "";
}

// Each switch of the option decides on its own between the option's value and the layer's. The
// option's default colour steps in only for a blank id; an id that is still blank or unknown ends
// at the palette's first colour, and a missing or empty palette gives white.
Color AvatarRuntimeCatalog::ResolveLayerColor(const AvatarRuntimeLayer& layer, const AvatarRuntimeOption& option,
                                              std::string_view colorId) const {
    if (!(option.OverrideTintable ? option.Tintable : layer.Tintable)) return kWhite;
    if (option.OverrideDefaultColorId && IsBlank(colorId)) colorId = option.DefaultColorId;
    const AvatarRuntimePalette* palette = FindPalette(option.OverridePaletteId ? option.PaletteId : layer.PaletteId);
    const AvatarRuntimeColor* color = palette ? palette->FindColor(colorId) : nullptr;
    return color ? color->Color : kWhite;
}

}  // namespace quenrel

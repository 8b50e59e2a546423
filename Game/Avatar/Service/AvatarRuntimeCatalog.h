// Everything an avatar can be made of. Resources/Avatar/README.md tells how to add to it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Color.h"
#include "Engine/Base/Fields.h"

namespace quenrel {

// A tab of the editor. It offers its groups, or without any the options of its first editable layer.
struct AvatarRuntimeCategory {
    std::string Id, DisplayName, IconPath;
    std::string DisplayNameKey;  // translates the name of a category that the editor has no title for
    bool VisibleInEditor = true;
    std::vector<std::string> LayerAliases, GroupIds;
    std::string DefaultGroupId;  // blank: the first
    FIELDS(Id, DisplayName, IconPath, DisplayNameKey, VisibleInEditor, LayerAliases, GroupIds, DefaultGroupId)

    bool HasGroups() const { return !GroupIds.empty(); }
};

// One without an id is a blank: the editor doesn't offer it, and when chance picks it the layer stays empty.
struct AvatarRuntimeOption {
    std::string Id, DisplayName, SpritePath;
    std::string ThumbnailPath;  // blank: the sprite
    // Each in place of the layer's, when its switch is on.
    bool OverrideTintable = false, Tintable = false;
    bool OverridePaletteId = false;
    std::string PaletteId;
    bool OverrideDefaultColorId = false;
    std::string DefaultColorId;
    FIELDS(Id, DisplayName, SpritePath, ThumbnailPath, OverrideTintable, Tintable, OverridePaletteId, PaletteId,
           OverrideDefaultColorId, DefaultColorId)
};

struct AvatarRuntimeLayer {
    std::string Alias, DisplayName;
    int SortingOrder = 0;  // the lowest is at the back
    bool Editable = true, VisibleInPreview = true;
    bool AllowNone = false;
    std::string DefaultOptionId;
    bool Tintable = false;
    std::string PaletteId;
    std::string DefaultColorId;  // blank: the palette's first
    std::vector<AvatarRuntimeOption> Options;
    FIELDS(Alias, DisplayName, SortingOrder, Editable, VisibleInPreview, AllowNone, DefaultOptionId, Tintable,
           PaletteId, DefaultColorId, Options)

    // For an id that it lacks: none if that is allowed, else its default option, else its first.
    const AvatarRuntimeOption* FindOption(std::string_view optionId) const;
};

struct AvatarRuntimePartGroupLayer {
    std::string LayerAlias;
    std::string OptionId;  // empty: the group takes off what is worn there
    FIELDS(LayerAlias, OptionId)
};

// Options of several layers that are chosen together: a hair style, an outfit.
struct AvatarRuntimePartGroup {
    std::string Id, DisplayName, ThumbnailPath;
    std::vector<AvatarRuntimePartGroupLayer> Layers;
    FIELDS(Id, DisplayName, ThumbnailPath, Layers)
};

struct AvatarRuntimeColor {
    std::string Id;
    quenrel::Color Color;
    FIELDS(Id, Color)
};

struct AvatarRuntimePalette {
    std::string Id;
    std::vector<AvatarRuntimeColor> Colors;
    FIELDS(Id, Colors)

    // The first colour stands in for one that it lacks; without any colours these give none and -1.
    const AvatarRuntimeColor* FindColor(std::string_view colorId) const;
    int IndexOf(std::string_view colorId) const;
};

struct AvatarRuntimeCatalog {
    std::vector<AvatarRuntimeCategory> Categories;
    std::vector<AvatarRuntimeLayer> Layers;
    std::vector<AvatarRuntimePartGroup> Groups;
    std::vector<AvatarRuntimePalette> Palettes;
    FIELDS(Categories, Layers, Groups, Palettes)

    const AvatarRuntimeCategory* FindCategory(std::string_view categoryId) const;
    const AvatarRuntimeLayer* FindLayer(std::string_view alias) const;
    const AvatarRuntimePartGroup* FindGroup(std::string_view groupId) const;
    const AvatarRuntimePalette* FindPalette(std::string_view paletteId) const;

    const AvatarRuntimeLayer* GetFirstEditableLayer(const AvatarRuntimeCategory& category) const;
    std::vector<const AvatarRuntimePartGroup*> GroupsOf(const AvatarRuntimeCategory& category) const;
    std::vector<const AvatarRuntimeLayer*> LayersFromTheBack() const;
    std::string GetLayerDefaultColorId(const AvatarRuntimeLayer& layer) const;
    // White for what isn't tinted.
    Color ResolveLayerColor(const AvatarRuntimeLayer& layer, const AvatarRuntimeOption& option,
                            std::string_view colorId) const;
};

inline constexpr const char* HairPaletteId = "hair";
inline constexpr const char* ClothesPaletteId = "clothes";

}  // namespace quenrel

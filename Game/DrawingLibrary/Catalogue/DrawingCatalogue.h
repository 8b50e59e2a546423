// What there is to draw: Resources/Configs/PreviewGroupsConfig.json and MultiplayerDrawingsConfig.json. Both are loaded
// once and stay for the app's life, so pointers to their entries never go stale.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

enum class DrawingDeliveryMode { Resources, LocalCatalogue, PadFastFollow, PadOnDemand };

enum class DrawingCategory {
    None,
    Animals,
    Anime,
    AnimeMonsters,
    ArabianCulture,
    Art,
    Attractions,
    Balloons,
    BodyParts,
    BodyPoses,
    Calligraphy,
    Cars,
    Cats,
    ChineseCulture,
    CuteBugs,
    Dino,
    Dragons,
    Dynamic,
    Easter,
    Elementals,
    Doodle,
    Emoji,
    Face,
    FairyCreatures,
    FamousPeople,
    Flags,
    Flowers,
    Helloween,
    Hero,
    Kawaii,
    Landscapes,
    Lines,
    Meme,
    MerryChristmas,
    MexicanCulture,
    Neon,
    OceanCreatures,
    OneLine,
    PixelArt,
    Space,
    Stickmans,
    Symbols,
    Training,
    ValentinesDay,
    Vikings,
    Zodiac,
    MultiplayerDrawings,
    Apocalypse,
    Pixel,
    TwoFourStyle,
    TwoStyle,
    PopArt,
    Wedding,
    Magic,
    KindHearts,
    Outfits,
    Alive,
    Hairstyles
};

struct PreviewItemConfig {
    std::string drawingId;
    std::string title;  // shown when no table has "drw." and the id
    bool neon = false;
    bool pixel = false;
    std::vector<DrawingCategory> category;
    FIELDS(drawingId, title, neon, pixel, category)
};

struct PreviewGroupConfig {
    std::string groupId;
    std::string groupName;
    std::vector<PreviewItemConfig> previewItems;
    bool isDeveloped = false;  // still in development: shown, but not opened
    bool neon = false;
    DrawingDeliveryMode deliveryMode = DrawingDeliveryMode::Resources;
    std::string assetPackName;
    FIELDS(groupId, groupName, previewItems, isDeveloped, neon, deliveryMode, assetPackName)
};

struct PreviewGroupsConfig {
    std::vector<PreviewGroupConfig> groups;
    FIELDS(groups)
};

// A picture that several players draw together, each a part of it.
struct MultiplayerDrawingConfig {
    std::string drawingId;
    std::string title;
    bool neon = false;
    int totalParts = 2;
    std::string authorName;
    FIELDS(drawingId, title, neon, totalParts, authorName)
};

struct MultiplayerDrawingsConfig {
    std::vector<MultiplayerDrawingConfig> drawings;
    FIELDS(drawings)
};

}  // namespace quenrel

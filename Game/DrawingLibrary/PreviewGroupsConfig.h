// Which pictures the game offers: groups of drawings, each with a tile of its own in the main menu.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Fields.h"

namespace quenrel {

// Where a group's drawings come from. Like the categories below, the numbers are stored.
enum class DrawingDeliveryMode { Resources = 0, LocalCatalogue, PadFastFollow, PadOnDemand };

enum class DrawingCategory {
    None = 0,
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
    std::string drawingId;  // names its file, its picture and its title's key, "drw." + id
    std::string title;      // when there is no text for that key
    bool neon = false;
    bool pixel = false;  // drawn with the pixel brush
    std::vector<DrawingCategory> category;

    FIELDS(drawingId, title, neon, pixel, category)
};

struct PreviewGroupConfig {
    std::string groupId;
    std::string groupName;
    std::vector<std::shared_ptr<PreviewItemConfig>> previewItems;  // in the order of their tiles; none is skipped
    bool isDeveloped = false;                                      // still in development: only a tile
    bool neon = false;                                             // the look of its tile
    DrawingDeliveryMode deliveryMode = DrawingDeliveryMode::Resources;
    std::string assetPackName;  // for the two modes that a store delivers

    FIELDS(groupId, groupName, previewItems, isDeveloped, neon, deliveryMode, assetPackName)
};

struct PreviewGroupsConfig {
    std::vector<std::shared_ptr<PreviewGroupConfig>> groups;  // none is skipped

    FIELDS(groups)
};

}  // namespace quenrel

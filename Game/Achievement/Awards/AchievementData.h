#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Fields.h"
#include "Game/Infrastructure/Localization/LocKeys.h"

namespace quenrel {

// The names are part of saved keys and of the texts' keys.
enum class AchievementId {
    None = 0,
    DrawingsCompleted = 1,
    DrawStreak = 2,
    ArtBattleWins = 3,
    ArtBattle4PWin = 4,
    ArtBattlePrecision = 5,
    CategoryAnime = 10,
    CategoryNeon = 11,
    CategoryOneLine = 12,
    CategoryFaces = 13,
    LinesDrawn = 20,
    Experience = 30,
};
const std::string& NameOf(AchievementId id);  // "DrawStreak"

namespace LocKeys::Content {
inline std::string Achievement(AchievementId id, int value) {
    return Achievement(NameOf(id) + "_" + std::to_string(value));
}
}  // namespace LocKeys::Content

enum class AchievementType { Count, Boolean };

struct AchievementData {
    AchievementId tag = AchievementId::None;
    std::string title;
    std::string description;
    AchievementType type = AchievementType::Count;
    int targetValue = 1;
    std::string stickerId;
    FIELDS(tag, title, description, type, targetValue, stickerId)

    // "DrawStreak", or "DrawStreak_7" for one that counts: what it is saved and translated under.
    std::string Key() const;
    std::string StickerPath() const;  // empty without a sticker
};

struct AchievementCatalog {
    std::vector<AchievementData> items;
    FIELDS(items)
};

struct AchievementStatus {
    std::string id;
    bool unlocked = false;
    int currentValue = 0;
    FIELDS(id, unlocked, currentValue)
};

}  // namespace quenrel

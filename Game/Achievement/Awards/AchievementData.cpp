/*
 * Gives every achievement id a fixed name and builds from it the key that a definition's progress
 * is saved under. The path of the sticker comes from the definition's own stickerId.
 */
#include "Game/Achievement/Awards/AchievementData.h"

#include <map>

#include "Engine/Base/Text.h"

namespace quenrel {

const std::string& NameOf(AchievementId id) {
    // Built on the first call and kept until the program ends, which is why a reference to a name
    // can be returned.
    static const std::map<AchievementId, std::string> names = {
        {AchievementId::None, "None"},
        {AchievementId::DrawingsCompleted, "DrawingsCompleted"},
        {AchievementId::DrawStreak, "DrawStreak"},
        {AchievementId::ArtBattleWins, "ArtBattleWins"},
        {AchievementId::ArtBattle4PWin, "ArtBattle4PWin"},
        {AchievementId::ArtBattlePrecision, "ArtBattlePrecision"},
        {AchievementId::CategoryAnime, "CategoryAnime"},
        {AchievementId::CategoryNeon, "CategoryNeon"},
        {AchievementId::CategoryOneLine, "CategoryOneLine"},
        {AchievementId::CategoryFaces, "CategoryFaces"},
        {AchievementId::LinesDrawn, "LinesDrawn"},
        {AchievementId::Experience, "Experience"},
    };
    const auto found = names.find(id);
    // A number that is no tag, say 99, gets the name "None" instead of failing; the catalogue
    // relies on this to drop such entries.
    return found != names.end() ? found->second : names.at(AchievementId::None);
}

// The target is part of a counting key, so changing it from 7 to 10 makes a new achievement with
// progress of its own. Two counting entries with the same tag and target would share one status.
std::string AchievementData::Key() const {
    return type == AchievementType::Boolean ? NameOf(tag) : NameOf(tag) + "_" + std::to_string(targetValue);
}

std::string AchievementData::StickerPath() const {
    // Spaces around the id are cut off, and an id of nothing but spaces counts as no sticker.
    return IsBlank(stickerId) ? std::string() : "Preview/Stikers/" + std::string(Trim(stickerId));
}

}  // namespace quenrel

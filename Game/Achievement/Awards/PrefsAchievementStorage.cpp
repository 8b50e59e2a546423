/*
 * Keeps all achievement statuses as one JSON text under a single preferences key. Loading cleans
 * the list on the way: entries without an id are left out and doubled ids are merged.
 */
#include "Game/Achievement/Awards/PrefsAchievementStorage.h"

#include "Engine/Base/Log.h"
#include "Engine/Data/Json.h"
#include "Engine/Data/Preferences.h"

namespace quenrel {

namespace {

constexpr const char* kSaveKey = "Quenrel_Achievements_v5";

struct Wrapper {
    std::vector<AchievementStatus> list;
    FIELDS(list)
};

}  // namespace

std::vector<AchievementStatus> PrefsAchievementStorage::Load() {
    const std::string json = Preferences::GetText(kSaveKey);
    if (json.empty()) return {};
    std::vector<AchievementStatus> statuses;
    try {
        // The loop keeps the temporary Wrapper alive because it binds directly to its member, so
        // its entries can be moved from.
        for (AchievementStatus& status : FromJson<Wrapper>(json).list) {
            if (status.id.empty()) continue;
            // Of two with one id the later one counts, in the earlier one's place.
            const auto same = std::find_if(statuses.begin(), statuses.end(),
                                           [&](const AchievementStatus& other) { return other.id == status.id; });
            if (same != statuses.end()) {
                *same = std::move(status);
            } else {
                statuses.push_back(std::move(status));
            }
        }
    } catch (const JsonError& error) {
        LogWarning(std::string("[AchievementStorage] Failed to deserialize achievements: ") + error.what());
        // Unreadable text gives the same empty list as a first start, so the caller needs no error
        // path.
        return {};
    }
    return statuses;
}

// Writes the whole list in place of the old one: pass every status, not just the changed ones.
void PrefsAchievementStorage::Save(const std::vector<AchievementStatus>& statuses) {
    Preferences::SetText(kSaveKey, ToJson(Wrapper{statuses}));
    Preferences::Save();
}

}  // namespace quenrel

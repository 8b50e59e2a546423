/*
 * Loads the saved statuses, fits them to the catalogue, then moves them on as the game reports
 * progress. Counting rewards go through Evaluate, which takes a total; the others go through
 * Increment or RegisterBool. Either way the status is changed and saved before OnUnlocked is
 * raised, so a subscriber that asks back finds the new state.
 */
#include "Game/Achievement/Awards/AchievementService.h"

#include <limits>

#include "Engine/Base/Log.h"

namespace quenrel {

AchievementService::AchievementService(IAchievementCatalogProvider* catalog, IAchievementStorage* storage)
    : _catalog(catalog), _storage(storage), _statuses(storage->Load()) {
    // Without a catalogue everything would seem outdated. What was earned waits for the next start.
    if (!_catalog->All().empty()) MatchToCatalog();
}

// Leaves a status for every key in the catalogue and none for others. Evaluate and Increment rely
// on this when they use the result of Find without a check.
void AchievementService::MatchToCatalog() {
    std::vector<size_t> free;  // places whose reward is no longer given
    for (size_t i = 0; i < _statuses.size(); ++i) {
        if (!_catalog->GetByKey(_statuses[i].id)) free.push_back(i);
    }
    bool changed = !free.empty();
    for (const AchievementData& data : _catalog->All()) {
        const std::string key = data.Key();
        if (Find(key)) continue;
        changed = true;
        if (free.empty()) {
            _statuses.push_back({key});
        } else {
            // A new definition takes over the last free place and starts locked at 0. With A, X,
            // B, Y saved and A, B, C in the catalogue, places 1 and 3 are free: C goes to 3, then
            // 1 is erased, leaving A, B, C.
            _statuses[free.back()] = {key};
            free.pop_back();
        }
    }
    // The places were collected in rising order, so erasing from the back keeps the remaining ones
    // valid.
    for (; !free.empty(); free.pop_back()) _statuses.erase(_statuses.begin() + static_cast<ptrdiff_t>(free.back()));
    if (changed) _storage->Save(_statuses);
}

// The pointer leads into _statuses and holds until the list grows or shrinks, which happens only
// in MatchToCatalog.
AchievementStatus* AchievementService::Find(const std::string& id) {
    const auto found = std::ranges::find(_statuses, id, &AchievementStatus::id);
    return found != _statuses.end() ? &*found : nullptr;
}

// The highest value seen is kept: 5 followed by 3 stays 5. With targets 7 and 30 under one tag, a
// value of 10 is noted for both and unlocks the first.
void AchievementService::Evaluate(AchievementId tag, int currentValue) {
    bool changed = false;
    std::vector<const AchievementData*> unlockedNow;
    for (const AchievementData* data : _catalog->ByTag(tag)) {
        AchievementStatus& status = *Find(data->Key());
        if (status.unlocked) continue;
        if (status.currentValue < currentValue) {
            status.currentValue = currentValue;
            changed = true;
        }
        if (data->type == AchievementType::Boolean || status.currentValue >= data->targetValue) {
            status.unlocked = changed = true;
            unlockedNow.push_back(data);
        }
    }
    if (changed) _storage->Save(_statuses);
    // Raised only after the loop and the save, so a handler may call this service again without
    // disturbing either.
    for (const AchievementData* data : unlockedNow) OnUnlocked.Raise(*data);
}

void AchievementService::Increment(AchievementId tag, int amount) {
    if (amount <= 0) return;
    const AchievementData* data = _catalog->Get(tag);
    if (!data) {
        LogWarning("[AchievementService] Increment(): No definition for Boolean tag " + NameOf(tag));
        return;
    }
    AchievementStatus& status = *Find(data->Key());
    if (status.unlocked) return;
    // Compared by subtraction, because the sum itself could overflow: 1 plus the largest int stays
    // at the largest int.
    status.currentValue = amount > std::numeric_limits<int>::max() - status.currentValue
                              ? std::numeric_limits<int>::max()
                              : status.currentValue + amount;
    status.unlocked = true;
    _storage->Save(_statuses);
    OnUnlocked.Raise(*data);
}

void AchievementService::RegisterBool(AchievementId tag) { Increment(tag, std::numeric_limits<int>::max()); }

std::optional<AchievementStatus> AchievementService::GetStatus(AchievementId tag) const {
    // Searches for the bare name, which is the key of a Boolean achievement. A counting one is
    // saved as "DrawStreak_7", so its tag alone gives no status, and IsUnlocked answers false.
    const auto status = std::ranges::find(_statuses, NameOf(tag), &AchievementStatus::id);
    return status != _statuses.end() ? std::optional(*status) : std::nullopt;
}

bool AchievementService::IsUnlocked(AchievementId tag) const {
    const std::optional<AchievementStatus> status = GetStatus(tag);
    return status && status->unlocked;
}

}  // namespace quenrel

/*
 * Keeps the player's running totals in the preferences and passes those that earn rewards to the
 * achievement service. A change is saved first, then announced where there is an event for it, and
 * then evaluated.
 */
#include "Game/Achievement/Progress/ProgressService.h"

#include <limits>

#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Awards/IAchievementService.h"

namespace quenrel {

ProgressService::Counter::Counter(const char* key) : key(key), value(Preferences::GetInt(key)) {}

void ProgressService::Counter::Add(int amount) {
    // Compares before adding, so the sum can't overflow and stops at the largest int. This needs
    // an amount that isn't negative, or the subtraction itself would overflow.
    value = value > std::numeric_limits<int>::max() - amount ? std::numeric_limits<int>::max() : value + amount;
    Preferences::SetInt(key, value);
    Preferences::Save();
}

ProgressService::ProgressService(IAchievementService* achievements) : _achievements(achievements) {
    // Rewards that came with an update may have been earned long ago.
    _achievements->Evaluate(AchievementId::DrawingsCompleted, _completedDrawings.value);
    _achievements->Evaluate(AchievementId::Experience, _experience.value);
    _achievements->Evaluate(AchievementId::ArtBattleWins, _artBattleWins.value);
}

void ProgressService::IncrementCompletedDrawings() {
    _completedDrawings.Add(1);
    // Raised before the evaluation below, so rewards that listeners trigger, such as those of the
    // streak, come ahead of the one for the drawing.
    OnDrawingCompleted.Raise();
    _achievements->Evaluate(AchievementId::DrawingsCompleted, _completedDrawings.value);
}

void ProgressService::AddExperience(int amount) {
    // The total never shrinks, and listeners hear nothing of an amount that adds nothing.
    if (amount <= 0) return;
    _experience.Add(amount);
    OnExperienceChanged.Raise(_experience.value);
    _achievements->Evaluate(AchievementId::Experience, _experience.value);
}

void ProgressService::IncrementArtBattleWin() {
    _artBattleWins.Add(1);
    _achievements->Evaluate(AchievementId::ArtBattleWins, _artBattleWins.value);
}

}  // namespace quenrel

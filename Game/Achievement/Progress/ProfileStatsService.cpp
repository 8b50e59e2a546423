/*
 * Gathers the numbers of the profile from three services into one ProfileStats, computed afresh at
 * each call and not cached.
 */
#include "Game/Achievement/Progress/ProfileStatsService.h"

#include <algorithm>

#include "Game/Achievement/Awards/IAchievementService.h"
#include "Game/Achievement/Progress/IDailyDrawStreakService.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/Achievement/Progress/LevelCalculator.h"

namespace quenrel {

ProfileStats ProfileStatsService::GetSnapshot() const {
    const int total = _progress->GetExperience();
    // The level isn't stored but derived from the total: 249 gives level 2 with 149 of 150.
    const auto [level, xpIntoLevel, xpForLevel] = LevelCalculator::Calculate(total);
    // Fetched once, so that the unlocked count and the total describe the same list.
    const std::vector<AchievementStatus> statuses = _achievements->GetAllStatuses();
    return {
        .Level = level,
        .TotalExperience = total,
        .XpCurrent = xpIntoLevel,
        .XpToNext = xpForLevel,
        .CompletedDrawings = _progress->GetCompletedDrawingsCount(),
        .AchievementsUnlocked = static_cast<int>(std::ranges::count_if(statuses, &AchievementStatus::unlocked)),
        .AchievementsTotal = static_cast<int>(statuses.size()),
        .CurrentStreak = _dailyDrawStreakService->CurrentDayCount(),
    };
}

}  // namespace quenrel

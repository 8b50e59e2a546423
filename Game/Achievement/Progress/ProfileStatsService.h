/*
 * Declares the service that builds a profile snapshot from progress, achievements and the daily
 * streak, without any state of its own beyond the pointers to them.
 */
#pragma once

#include "Game/Achievement/Progress/IProfileStatsService.h"

namespace quenrel {

class IAchievementService;
class IDailyDrawStreakService;
class IProgressService;

class ProfileStatsService : public IProfileStatsService {
public:
    ProfileStatsService(IProgressService* progress, IAchievementService* achievements,
                        IDailyDrawStreakService* dailyDrawStreakService)
        : _progress(progress), _achievements(achievements), _dailyDrawStreakService(dailyDrawStreakService) {}

    ProfileStats GetSnapshot() const override;

private:
    // Not owned: the three services must live as long as this one is asked for snapshots.
    IProgressService* _progress;
    IAchievementService* _achievements;
    IDailyDrawStreakService* _dailyDrawStreakService;
};

}  // namespace quenrel

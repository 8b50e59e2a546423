#pragma once

namespace quenrel {

struct ProfileStats {
    int Level = 1;
    int TotalExperience = 0;
    int XpCurrent = 0;  // inside the present level
    int XpToNext = 0;   // what this level needs in all
    int CompletedDrawings = 0;
    int AchievementsUnlocked = 0;
    int AchievementsTotal = 0;
    int CurrentStreak = 0;
};

class IProfileStatsService {
public:
    virtual ~IProfileStatsService() = default;
    virtual ProfileStats GetSnapshot() const = 0;
};

}  // namespace quenrel

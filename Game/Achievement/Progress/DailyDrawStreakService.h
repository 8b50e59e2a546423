#pragma once

#include <optional>

#include "Engine/Base/Fields.h"
#include "Engine/Base/Time.h"
#include "Game/Achievement/Progress/IDailyDrawStreakService.h"

namespace quenrel {

class IAchievementService;
class IProgressService;

struct DailyDrawStreak {
    int dayCount = 0;
    Ticks lastOpenDateTicks = 0;  // midnight of the last day that counted, by the player's clock
    FIELDS(dayCount, lastOpenDateTicks)
};

// On how many days in a row the player has finished a drawing.
class DailyDrawStreakService : public IDailyDrawStreakService {
public:
    DailyDrawStreakService(IProgressService* progressService, IAchievementService* achievements);
    ~DailyDrawStreakService() override;

    int CurrentDayCount() const override { return _streak.dayCount; }
    bool IsStreakActive() const override;
    void UpdateStreak() override;
    void ResetStreak() override;
    void LoadData() override;
    void SaveData() override;

private:
    IProgressService* _progressService;
    IAchievementService* _achievements;
    DailyDrawStreak _streak;
};

}  // namespace quenrel

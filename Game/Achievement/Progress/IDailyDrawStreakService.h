#pragma once

#include "Engine/Base/Event.h"

namespace quenrel {

class IDailyDrawStreakService {
public:
    virtual ~IDailyDrawStreakService() = default;
    Event<int> OnStreakUpdated;  // with the new number of days

    virtual int CurrentDayCount() const = 0;
    virtual bool IsStreakActive() const = 0;  // today counts already
    virtual void UpdateStreak() = 0;
    virtual void ResetStreak() = 0;
    virtual void LoadData() = 0;
    virtual void SaveData() = 0;
};

}  // namespace quenrel

#pragma once

#include "Engine/Base/Event.h"
#include "Game/Achievement/Awards/AchievementData.h"

namespace quenrel {

// New rewards wait here until the main menu shows them, one after the other.
class IAchievementToastService {
public:
    virtual ~IAchievementToastService() = default;
    Event<const AchievementData&> OnShowRequested;

    virtual void Enqueue(const AchievementData& data) = 0;
    virtual void NotifyShown() = 0;
};

}  // namespace quenrel

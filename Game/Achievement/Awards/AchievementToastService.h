/*
 * Holds copies of the rewards still to be shown; _busy is true from a request until NotifyShown.
 */
#pragma once

#include <deque>

#include "Game/Achievement/Awards/IAchievementToastService.h"

namespace quenrel {

class AchievementToastService : public IAchievementToastService {
public:
    void Enqueue(const AchievementData& data) override;
    void NotifyShown() override;

private:
    void TryShowNext();

    std::deque<AchievementData> _queue;
    bool _busy = false;
};

}  // namespace quenrel

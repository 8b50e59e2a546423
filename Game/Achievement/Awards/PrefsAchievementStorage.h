/*
 * Stores achievement statuses in the preferences and keeps no copy, so each Load reads them
 * afresh.
 */
#pragma once

#include "Game/Achievement/Awards/IAchievementService.h"

namespace quenrel {

class PrefsAchievementStorage : public IAchievementStorage {
public:
    std::vector<AchievementStatus> Load() override;
    void Save(const std::vector<AchievementStatus>& statuses) override;
};

}  // namespace quenrel

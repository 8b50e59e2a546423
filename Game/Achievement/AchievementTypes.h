#pragma once

namespace quenrel {

void AddAchievementTypes();

}  // namespace quenrel

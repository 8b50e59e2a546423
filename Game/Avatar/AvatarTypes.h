#pragma once

namespace quenrel {

void AddAvatarTypes();

}  // namespace quenrel

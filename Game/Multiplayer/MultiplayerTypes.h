#pragma once

namespace quenrel {

void AddMultiplayerTypes();  // what its templates may say

}  // namespace quenrel

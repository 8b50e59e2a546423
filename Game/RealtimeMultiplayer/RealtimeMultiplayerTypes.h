#pragma once

namespace quenrel {

void AddRealtimeMultiplayerTypes();  // what its templates may say

}  // namespace quenrel

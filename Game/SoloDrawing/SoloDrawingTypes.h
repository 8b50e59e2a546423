#pragma once

namespace quenrel {

void AddSoloDrawingTypes();  // what its templates may say

}  // namespace quenrel

#pragma once

namespace quenrel {

void AddDadiZazeTypes();  // what its templates may say

}  // namespace quenrel

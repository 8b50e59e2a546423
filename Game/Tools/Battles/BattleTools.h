#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

void TestBattles(CommandLine& line);

}  // namespace quenrel

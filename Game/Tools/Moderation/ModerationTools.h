#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

// When its window closes it prints the last decision on each drawing, a line each: "Approved player_drawings/…".
void Moderate(CommandLine& line);
void TestDrawings(CommandLine& line);

}  // namespace quenrel

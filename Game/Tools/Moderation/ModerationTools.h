#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

// Prints each decision at once: "Approved player_drawings/…". The last one on a drawing counts.
void Moderate(CommandLine& line);
void TestDrawings(CommandLine& line);

}  // namespace quenrel

// Neither filter nor clean-up deletes anything without --delete.
#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

void FilterDrawings(CommandLine& line);
void ClearFolder(CommandLine& line);
void RunDebugComponents(CommandLine& line);

}  // namespace quenrel

#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

void CompleteCatalogue(CommandLine& line);
void ExportTitles(CommandLine& line);

}  // namespace quenrel

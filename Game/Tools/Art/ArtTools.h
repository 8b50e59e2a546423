#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

void MakeBrushArt(CommandLine& line);
void MakeAvatarSheet(CommandLine& line);

}  // namespace quenrel

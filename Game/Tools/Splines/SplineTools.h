// The spline components, put to work on drawing files.
#pragma once

#include "Game/Tools/Frame/CommandLine.h"

namespace quenrel {

void ImportSvg(CommandLine& line);
void MergeSplines(CommandLine& line);
void CombineSplines(CommandLine& line);
void RoundKnots(CommandLine& line);
void ResetPositions(CommandLine& line);
void ShowTessellation(CommandLine& line);

}  // namespace quenrel

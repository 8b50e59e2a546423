#pragma once

#include <set>
#include <vector>

#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"

namespace quenrel {

// The drawings among these files of the folder that are whole, strokes and preview. Those whose strokes' file is known
// are left out. Files alone don't tell the title, the time it took and the accuracy.
std::vector<DrawingMetadata> FindWholeDrawings(const Path& folder, const std::set<std::string>& files,
                                               const std::set<std::string>& known);

}  // namespace quenrel

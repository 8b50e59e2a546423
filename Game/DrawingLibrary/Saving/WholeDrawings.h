#pragma once

#include <set>
#include <vector>

#include "Engine/Data/Files.h"
#include "Game/DrawingLibrary/Records/DrawingMetadata.h"

namespace quenrel {

// The drawings in the folder that are whole, strokes and preview, and were saved after that moment (UTC). Those whose
// file is known are left out. Files alone don't tell the title, the time it took and the accuracy.
std::vector<DrawingMetadata> FindWholeDrawings(const Path& folder, const std::set<std::string>& known,
                                               Ticks savedAfter);

}  // namespace quenrel

// The points that a ghost draws for a stored stroke: even and smooth, and fewer on a weak device or for a costly brush.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

// On Low, stamp brushes are replayed as ribbons.
bool IsRenderedAsStampLine(LineDrawnType type, PerformanceLevel level);
bool IsHeavyStampType(LineDrawnType type);

// Two or more, for a stroke that has any.
std::vector<Vec3> ReplayPointsOf(const LineDataForSave& stroke, PerformanceLevel level);

}  // namespace quenrel

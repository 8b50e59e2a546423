// The points that a ghost draws for a stored stroke: even and smooth, and fewer on a weak device or for a costly brush.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/LineDataForSave.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

// On Low, stamp brushes are replayed as ribbons.
bool IsRenderedAsStampLine(LineDrawnType type, PerformanceLevel level);

// Both for two points or more: no gap wider than this, and none narrower but the last.
std::vector<Vec3> AdjustPoints(const std::vector<Vec3>& points, float maxDist);
std::vector<Vec3> FilterByMinDistance(const std::vector<Vec3>& points, float minDist);

// Two or more, for a stroke that has any.
std::vector<Vec3> ReplayPointsOf(const LineDataForSave& stroke, PerformanceLevel level);

}  // namespace quenrel

// How finely a saved line is replayed. Weak devices, long strokes and costly brushes get fewer points, and their stamps
// are set less often while the line grows.
#pragma once

#include <vector>

#include "Game/DrawScripts/Strokes/GrowingLine.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

struct ReplayTuning {
    // The points that the stroke is replayed with: none, or at least two.
    static std::vector<Vec3> GetSmoothedPoints(const LineDataForSave& src);
    static int GetReplaySmoothSubdivs(const LineDataForSave& src);
    static float GetReplayPostMinDist(const LineDataForSave& src);
    static RebuildThrottle::Cost GetRebuildCost(const LineDataForSave& src);
};

}  // namespace quenrel

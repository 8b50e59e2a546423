// How many stamps a stroke may have, and how wildly they may be strewn, by brush and by what they are built for.
#pragma once

#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

enum class StampMeshBuildQuality {
    Final = 0,
    LiveHigh = 1,  // of a stroke that is being drawn, on a strong device
    LiveMid = 2,
    LiveLow = 3,
    DeviceFinalHigh = 4,
    DeviceFinalMid = 5,
    DeviceFinalLow = 6,
};

struct StampAdaptiveQualityProfile {
    static constexpr float NoCap = 999;

    int maxStamps;          // of a stroke with a single layer
    int maxStampsPerLayer;  // of one with several
    int maxLayeredStampLayers;
    float minSpacingWidthMul;
    float baseWidthMul = 1;
    float layerWidthMulCap = NoCap;
    float jitterWidthMulCap = NoCap;
    float sizeJitterCap = NoCap;
    float rotationJitterDegCap = NoCap;

    static const StampAdaptiveQualityProfile& Resolve(LineDrawnType lineType, StampMeshBuildQuality quality);
};

}  // namespace quenrel

// The stamps that a textured brush is made of, as the line-type configuration describes them.
#pragma once

#include <cstdint>
#include <string>

#include "Engine/Base/Fields.h"

namespace quenrel {

enum class StrokeMeshMode {
    Ribbon = 0,  // one strip of triangles along the line
    Stamp = 1,   // textured squares set along it
};

struct BrushStampSettings {
    float spacingWidthMul = 0.28f;  // from stamp to stamp, in stamp widths
    float jitterWidthMul = 0.1f;    // sideways, in stamp widths
    float sizeJitter = 0.18f;       // a stamp is 1 ± this times the width
    float rotationJitterDeg = 18;
    float alphaMin = 0.45f, alphaMax = 0.95f;
    bool alignToStroke = true;  // stamps turn with the line
    int32_t randomSeed = 12345;
    FIELDS(spacingWidthMul, jitterWidthMul, sizeJitter, rotationJitterDeg, alphaMin, alphaMax, alignToStroke,
           randomSeed)
    bool operator==(const BrushStampSettings&) const = default;

    static const BrushStampSettings PencilDefault;
    static const BrushStampSettings SafeDefault;  // without any chance in it: what every fallback uses
};

// One of the two washes that a layered brush lays over each other.
struct BrushStampLayerSettings {
    bool enabled = false;
    std::string material;  // its key; none: the stroke's own
    float widthMul = 0;    // of the stroke's width
    float alphaMul = 0;
    int32_t randomSeedOffset = 0;
    BrushStampSettings stampSettings;
    FIELDS(enabled, material, widthMul, alphaMul, randomSeedOffset, stampSettings)
    bool operator==(const BrushStampLayerSettings&) const = default;

    static const BrushStampLayerSettings WatercolorBaseDefault;
    static const BrushStampLayerSettings WatercolorPigmentDefault;
};

}  // namespace quenrel

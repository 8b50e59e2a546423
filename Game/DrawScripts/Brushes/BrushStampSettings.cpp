/*
 * Defines the ready-made stamp settings: two for plain stamps and two for the layers of a
 * watercolour. Fields not named here keep the defaults of their struct.
 */
#include "Game/DrawScripts/Brushes/BrushStampSettings.h"

namespace quenrel {

// All member defaults, so changing one in the header changes this preset too.
const BrushStampSettings BrushStampSettings::PencilDefault{};
const BrushStampSettings BrushStampSettings::SafeDefault{
    .spacingWidthMul = 0.28f,
    .jitterWidthMul = 0,
    .sizeJitter = 0,
    .rotationJitterDeg = 0,
    .alphaMin = 1,
    .alphaMax = 1,
};

// Dense and faint: at a spacing of 0.055 widths about 18 stamps fall within one width, each with
// an alpha of at most 0.12.
const BrushStampLayerSettings BrushStampLayerSettings::WatercolorBaseDefault{
    .enabled = true,
    .widthMul = 1,
    .alphaMul = 1,
    .stampSettings = {.spacingWidthMul = 0.055f,
                      .jitterWidthMul = 0.12f,
                      .sizeJitter = 0.14f,
                      .rotationJitterDeg = 180,
                      .alphaMin = 0.035f,
                      .alphaMax = 0.12f,
                      .alignToStroke = false,
                      .randomSeed = 12345},
};
// A little wider than the base, more scattered and with a seed of its own, so its stamps do not
// repeat the base's pattern.
const BrushStampLayerSettings BrushStampLayerSettings::WatercolorPigmentDefault{
    .enabled = true,
    .widthMul = 1.08f,
    .alphaMul = 1,
    .randomSeedOffset = 9173,
    .stampSettings = {.spacingWidthMul = 0.095f,
                      .jitterWidthMul = 0.26f,
                      .sizeJitter = 0.28f,
                      .rotationJitterDeg = 180,
                      .alphaMin = 0.02f,
                      .alphaMax = 0.09f,
                      .alignToStroke = false,
                      .randomSeed = 54321},
};

}  // namespace quenrel

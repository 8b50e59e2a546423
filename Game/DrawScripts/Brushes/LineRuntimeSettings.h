// What the current strokes are drawn with. Drawers keep the object they were given and change colour and width in it,
// so whoever handed it over sees the player's choice.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Game/DrawScripts/Brushes/BrushStampSettings.h"
#include "Game/DrawScripts/Brushes/LineAnimationType.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

class Material;

struct LineRuntimeSettings {
    LineDrawnType lineType = LineDrawnType::Sketch;
    std::shared_ptr<Material> lineMaterial;
    Color lineColor{0, 0, 0, 0};
    float lineWidth = 0;  // of the brush; the visible ink is 1.4 times as wide
    LineAnimationType animationType = LineAnimationType::None;
    std::string sortingLayerName;
    StrokeMeshMode meshMode = StrokeMeshMode::Ribbon;
    BrushStampSettings stampSettings;
    bool useLayeredStamp = false;
    std::vector<BrushStampLayerSettings> stampLayers;
};

// Visible ink to brush width.
inline constexpr float kInkWidthMul = 1.4f;

}  // namespace quenrel

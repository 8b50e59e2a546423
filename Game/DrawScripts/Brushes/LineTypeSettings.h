// The look of one line type as Configs/LineTypeSettingsConfig.json describes it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Engine/Base/Color.h"
#include "Game/DrawScripts/Brushes/BrushStampSettings.h"
#include "Game/DrawScripts/Brushes/LineAnimationType.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

struct LineTypeSettings {
    LineDrawnType lineType = LineDrawnType::Sketch;
    std::string lineMaterial;  // its key
    LineAnimationType animationType = LineAnimationType::None;
    float lineWidth = 0;
    Color lineColor{0, 0, 0, 0};
    std::string sortingLayerName;
    StrokeMeshMode meshMode = StrokeMeshMode::Ribbon;
    BrushStampSettings stampSettings;
    // Copied to the runtime settings as it is, whether or not there are layers.
    bool useLayeredStamp = false;
    // The first two reach the runtime settings, in this order; further ones are dropped.
    std::vector<BrushStampLayerSettings> stampLayers;
    FIELDS(lineType, lineMaterial, animationType, lineWidth, lineColor, sortingLayerName, meshMode, stampSettings,
           useLayeredStamp, stampLayers)
};

struct LineTypeSettingsConfig {
    // One entry per line type is expected; of several for the same type, the last counts. The
    // service keeps pointers to these elements, so the list must not grow or shrink once it is
    // loaded.
    std::vector<LineTypeSettings> items;
    FIELDS(items)
};

}  // namespace quenrel

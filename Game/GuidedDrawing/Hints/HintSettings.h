// How a step's hint looks, which is also the brush that the step starts with. The player's changes are kept here.
#pragma once

#include <string>

#include "Engine/Base/Color.h"
#include "Game/DrawScripts/Brushes/HintRenderLayer.h"
#include "Game/DrawScripts/Brushes/LineAnimationType.h"
#include "Game/DrawScripts/Brushes/LineDrawnType.h"

namespace quenrel {

enum class BrushWidthMode;

class HintSettings {
public:
    Color color = kBlack;
    float lineWidth = 0.1f;  // world units
    int pixelBrushSize = 1;  // cells

    LineDrawnType LineType() const { return _lineType; }
    LineAnimationType AnimationType() const { return _animationType; }
    HintRenderLayer RenderLayer() const { return _renderLayer; }
    std::string SortingLayerName() const { return HintRenderLayerUtility::ToSortingLayerName(_renderLayer, _lineType); }

    void SetLineType(LineDrawnType value);
    void SetAnimationType(LineAnimationType value) { _animationType = value; }
    void SetRenderLayer(HintRenderLayer value) { _renderLayer = value; }

    float GetBrushWidth(BrushWidthMode mode) const;
    void SetBrushWidth(BrushWidthMode mode, float value);
    void ClampForHint();  // widths of 0.01 to 0.35 in steps of 0.005, 1 to 3 cells

private:
    LineDrawnType _lineType = LineDrawnType::Sketch;
    LineAnimationType _animationType = LineAnimationType::None;
    HintRenderLayer _renderLayer = HintRenderLayer::Auto;
};

}  // namespace quenrel

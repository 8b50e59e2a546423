// Plain lines that look like recorded strokes, without any brush: enough for the battle mode and the tools.
#pragma once

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

class LineRenderer;

struct LineRendererFactory {
    // Without points.
    static LineRenderer& CreateEmptyLineRenderer(const LineDataForSave& savedLineData, Node* parent);
    static LineRenderer& CreateLineRendererFromSave(const LineDataForSave& savedLineData);
};

}  // namespace quenrel

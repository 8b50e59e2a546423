/*
 * Builds engine lines styled from a saved stroke. The adapter copies color, width and sorting,
 * then the layer's name picks the material; CreateLineRendererFromSave goes through the empty
 * variant and adds the points.
 */
#include "Game/DrawScripts/Strokes/LineRendererFactory.h"

#include "Game/DrawScripts/Strokes/LineRendererReplayAdapter.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"

namespace quenrel {

LineRenderer& LineRendererFactory::CreateEmptyLineRenderer(const LineDataForSave& savedLineData, Node* parent) {
    Node& node = Node::Create("RestoredLineRenderer");
    node.SetParent(parent);
    LineRenderer& line = node.Add<LineRenderer>();
    LineRendererReplayAdapter(line).ApplyFromSave(savedLineData);
    // Has to follow ApplyFromSave: a layer without a look of its own is moved to "Default" here,
    // and the saved name would undo that.
    ReplayLineFactory::ApplyFallbackMaterialByLayer(savedLineData.SortingLayerName, savedLineData.LineColor, line);
    return line;
}

LineRenderer& LineRendererFactory::CreateLineRendererFromSave(const LineDataForSave& savedLineData) {
    LineRenderer& line = CreateEmptyLineRenderer(savedLineData, nullptr);
    line.SetPositions(savedLineData.Points);
    return line;
}

}  // namespace quenrel

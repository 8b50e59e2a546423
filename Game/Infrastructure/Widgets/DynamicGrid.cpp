/*
 * Sizes the grid's cells from the container's width, on start and whenever OnRectChanged is
 * called: 440 wide with padding 5 at both sides and four columns 10 apart gives (430 - 30) / 4 =
 * 100.
 */
#include "Game/Infrastructure/Widgets/DynamicGrid.h"

#include "Engine/Base/Log.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

void DynamicGrid::AdjustCellSize() {
    if (!_gridLayout) return;
    if (!_parentContainer) {
        LogWarning("[DynamicGrid] " + GetNode().Name() + " needs the container that its cells shall fill");
        return;
    }
    const Padding& padding = _gridLayout->padding;
    const float room = _parentContainer->Size().x - padding.left - padding.right;
    const float cell = (room - spacing * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    _gridLayout->cellSize = {cell, cell};
    _gridLayout->spacing = {spacing, spacing};
}

}  // namespace quenrel

/*
 * Fills rows from left to right with square cells whose side follows from the width the grid is
 * given. GiveWidths has to run before the heights are asked and given, because it sets both the
 * cell size and the rows they use.
 */
#include "Game/Infrastructure/Widgets/CustomGridLayout.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void CustomGridLayout::AskWidth() {
    const float width = Rectangle::Of(GetNode())->Size().x;
    _width = {width, width, 0};
}

void CustomGridLayout::GiveWidths() {
    const float room = Rectangle::Of(GetNode())->Size().x - padding.left - padding.right;
    // For a width of 440, padding 5 at each side and four columns 10 apart: (430 - 30) / 4 = 100.
    _cellSize = (room - spacing * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    BuildRows();
    for (const RowInfo& row : _rows) {
        for (const ItemInfo& item : row.items) {
            PlaceAcross(
                *item.child, padding.left + (_cellSize + spacing) * static_cast<float>(item.columnIndex),
                _cellSize * static_cast<float>(item.columnSpan) + spacing * static_cast<float>(item.columnSpan - 1));
        }
    }
}

void CustomGridLayout::BuildRows() {
    // Starts with one empty row, so a grid without children still takes the height of one.
    _rows.assign(1, {});
    int used = 0;
    for (Rectangle* child : LaidOutChildren()) {
        const auto* element = child->GetNode().Get<GridLayoutElement>();
        // In four columns, spans of 0 and -2 become 1, and 9 becomes 4.
        const int span = std::clamp(element ? element->columnSpan : 1, 1, columns);
        if (used + span > columns) {
            _rows.emplace_back();
            used = 0;
        }
        _rows.back().items.push_back({child, span, used});
        used += span;
    }
}

void CustomGridLayout::AskHeight() {
    if (_rows.empty()) BuildRows();
    const float rows = static_cast<float>(_rows.size());
    // Each row brings a gap and the last one is taken off: 10 + 3 * 110 - 10 = 330.
    const float height = std::max(0.0f, padding.top + padding.bottom + rows * (_cellSize + spacing) - spacing);
    _height = {height, height, 0};
}

void CustomGridLayout::GiveHeights() {
    float top = padding.top;
    for (const RowInfo& row : _rows) {
        for (const ItemInfo& item : row.items) PlaceDown(*item.child, top, _cellSize);
        top += _cellSize + spacing;
    }
}

}  // namespace quenrel

/*
 * Takes strokes off a tile map and repaints the bared cells from the strokes that remain.
 */
#include "Game/DrawScripts/Strokes/PaintedStrokes.h"

#include <ranges>
#include <unordered_set>

namespace quenrel {

void PaintedStrokes::TakeOff(const Cells& cells) {
    // Compares the shared pointers, not the cells, so an equal list held elsewhere removes no
    // stroke.
    std::erase_if(_strokes, [&](const Stroke& stroke) { return stroke.cells == cells; });
    Uncover(*cells);
}

void PaintedStrokes::Uncover(const std::vector<Cell>& cells) {
    TileMap& map = *GetNode().Get<TileMap>();
    std::unordered_set<Cell, CellHash> bare(cells.begin(), cells.end());
    for (const Stroke& stroke : std::views::reverse(_strokes)) {
        for (const Cell cell : *stroke.cells) {
            // A cell leaves the set at its first match. Going from newest to oldest, lower strokes
            // can't overwrite it.
            if (bare.erase(cell) == 0) continue;
            map.SetCellColor(cell, stroke.color.WithAlpha(1));
            map.SetCellTransform(cell, {});
        }
    }
    // What is left was covered by no stroke.
    for (const Cell cell : bare) map.SetTile(cell, nullptr);
}

}  // namespace quenrel

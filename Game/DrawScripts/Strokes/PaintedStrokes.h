// What was painted on a tile map, stroke by stroke, so that whatever is taken off uncovers what lay below it.
#pragma once

#include <memory>
#include <vector>

#include "Engine/Graphics/TileMap.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

class PaintedStrokes : public Component {
public:
    using Cells = std::shared_ptr<const std::vector<Cell>>;

    static PaintedStrokes& On(TileMap& map) { return map.GetNode().GetOrAdd<PaintedStrokes>(); }

    void Add(Cells cells, Color color) { _strokes.push_back({std::move(cells), color}); }
    void TakeOff(const Cells& cells);
    // Gives these cells the look of the latest stroke on them, or clears them.
    void Uncover(const std::vector<Cell>& cells);

private:
    struct Stroke {
        Cells cells;
        Color color;
    };
    std::vector<Stroke> _strokes;  // oldest first
};

}  // namespace quenrel

// Cells of colour. Storage is sparse: cells come from files and other players.
#pragma once

#include <memory>
#include <unordered_map>

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/Renderer.h"

namespace quenrel {

struct Cell {
    int x = 0, y = 0;
    constexpr bool operator==(const Cell&) const = default;
};
struct CellHash {
    size_t operator()(Cell c) const {
        return static_cast<size_t>(static_cast<uint32_t>(c.x)) * 0x9E3779B97F4A7C15ull ^ static_cast<uint32_t>(c.y);
    }
};

// The cells' size for all tile maps below it.
class Grid : public Component {
public:
    Vec3 cellSize{1, 1, 1};
    FIELDS(cellSize)
};

// What is painted into a cell; a cell keeps the tile it was painted with. The tiles of one map share a texture.
struct Tile {
    std::shared_ptr<Sprite> sprite;
};

class TileMap : public Renderer {
public:
    void SetTile(Cell cell, std::shared_ptr<const Tile> tile);  // none clears it
    std::shared_ptr<const Tile> GetTile(Cell cell) const;
    void SetCellColor(Cell cell, Color color);
    Color GetCellColor(Cell cell) const;
    void SetCellTransform(Cell cell, const Mat4& transform);  // about the cell's centre
    int CellCount() const { return static_cast<int>(_cells.size()); }

    Vec3 CellSize() const;  // of the grid above it, else one unit
    Cell WorldToCell(Vec3 world) const;
    Vec3 CellToWorld(Cell cell) const;  // its lower left corner

    Bounds LocalBounds() const override;
    const Mesh* GetMesh(float pixelsPerUnit) override;

private:
    struct Painted {
        Cell cell;
        std::shared_ptr<const Tile> tile;
        Color color;
        Mat4 transform;
    };
    Painted* Find(Cell cell);
    const Painted* Find(Cell cell) const { return const_cast<TileMap*>(this)->Find(cell); }

    std::vector<Painted> _cells;  // in the order of painting, mostly: what changes is at the end
    std::unordered_map<Cell, size_t, CellHash> _places;
    Mesh _mesh;
    uint64_t _builtLook = 0;
};

}  // namespace quenrel

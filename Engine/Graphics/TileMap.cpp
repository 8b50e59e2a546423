/*
 * Stores painted cells in a dense list, with a map from each cell to its index there, and turns
 * them into a single mesh. Setters that change something call LookChanged, and GetMesh builds
 * again only when the look's version differs from the one it built. The list and the map must
 * change together: Find trusts an index from the map without a check.
 */
#include "Engine/Graphics/TileMap.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

namespace {

// Around the square from the lower left: up, right, down. GetMesh's triangle indices and its
// texture coordinates rely on this order.
constexpr Vec2 kCorners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};

// Rounds to 1/1024 of a cell: 0.49999 becomes 512 / 1024 = 0.5. Steps of a power of two are exact
// in a float, so equal edges come out equal.
float OnGrid(float cells) { return std::round(cells * 1024) / 1024; }

}  // namespace

// The pointer holds only until _cells grows or shrinks.
TileMap::Painted* TileMap::Find(Cell cell) {
    const auto found = _places.find(cell);
    return found == _places.end() ? nullptr : &_cells[found->second];
}

// Painting over a cell also resets its colour and transform, so set those after the tile.
void TileMap::SetTile(Cell cell, std::shared_ptr<const Tile> tile) {
    Painted* painted = Find(cell);
    if (tile && painted) {
        *painted = {cell, std::move(tile), kWhite, {}};
    } else if (tile) {
        _places[cell] = _cells.size();
        _cells.push_back({cell, std::move(tile), kWhite, {}});
    } else if (painted) {
        // The last cell fills the gap, which saves moving all the others: clearing A in A, B, C
        // leaves C, B. If the cleared cell is itself the last, this writes its own entry again, so
        // the erase has to come afterwards.
        _places[_cells.back().cell] = static_cast<size_t>(painted - _cells.data());
        *painted = std::move(_cells.back());
        _cells.pop_back();
        _places.erase(cell);
    } else {
        return;
    }
    LookChanged();
}

std::shared_ptr<const Tile> TileMap::GetTile(Cell cell) const {
    const Painted* painted = Find(cell);
    return painted ? painted->tile : nullptr;
}

void TileMap::SetCellColor(Cell cell, Color color) {
    Painted* painted = Find(cell);
    if (!painted || painted->color == color) return;
    painted->color = color;
    LookChanged();
}

Color TileMap::GetCellColor(Cell cell) const {
    const Painted* painted = Find(cell);
    return painted ? painted->color : kWhite;
}

void TileMap::SetCellTransform(Cell cell, const Mat4& transform) {
    Painted* painted = Find(cell);
    if (!painted || painted->transform == transform) return;
    painted->transform = transform;
    LookChanged();
}

Vec3 TileMap::CellSize() const {
    const Grid* grid = GetNode().GetAbove<Grid>();
    return grid ? grid->cellSize : Vec3{1, 1, 1};
}

Cell TileMap::WorldToCell(Vec3 world) const {
    const Vec3 size = CellSize(), local = GetNode().LocalPoint(world);
    auto index = [](float at, float size) {
        // Floor, not a plain cast, keeps negative cells apart from cell 0: with size 0.5, -0.2
        // gives floor(-0.4) = -1. The clamp comes before the cast because a float beyond int's
        // range has no defined result. A size of 0 gives index 0.
        return size > 0 ? static_cast<int>(std::clamp(std::floor(at / size), -1e9f, 1e9f)) : 0;
    };
    return {index(local.x, size.x), index(local.y, size.y)};
}

Vec3 TileMap::CellToWorld(Cell cell) const {
    const Vec3 size = CellSize();
    return GetNode().WorldPoint({static_cast<float>(cell.x) * size.x, static_cast<float>(cell.y) * size.y});
}

Bounds TileMap::LocalBounds() const {
    const Vec2 size = CellSize().XY();
    Bounds bounds;
    for (const Painted& painted : _cells) {
        const Vec2 middle{static_cast<float>(painted.cell.x) + 0.5f, static_cast<float>(painted.cell.y) + 0.5f};
        for (const Vec2 corner : kCorners) {
            // The transform turns about the cell's centre, so corners are first taken relative to
            // it. In cell 3 of size 2 the centre is at 7 and the left corner at 7 - 1 = 6.
            bounds.Add(Vec3(middle * size) + painted.transform.Point(Vec3((corner - Vec2{0.5f, 0.5f}) * size)));
        }
    }
    return bounds;
}

const Mesh* TileMap::GetMesh(float pixelsPerUnit) {
    if (_builtLook == LookVersion()) return &_mesh;
    // Marked as built before the loop, so that a picture still missing can take the mark back.
    _builtLook = LookVersion();
    const Vec3 size = CellSize();
    // Kept between builds to save allocations, and shared by all maps on this thread, hence the
    // clearing.
    thread_local std::vector<Vertex> vertices;
    thread_local std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    for (const Painted& painted : _cells) {
        // Sizes must be above 0 because corners are divided by them below.
        if (!painted.tile->sprite || !(size.x > 0 && size.y > 0)) continue;
        const Bounds bounds = painted.tile->sprite->LocalBounds();
        const Sprite::View view = painted.tile->sprite->At(bounds.Size().XY() * pixelsPerUnit);
        if (!view.texture) {  // its picture is still on its way
            // The other cells are still drawn; a later call builds again and picks this one up.
            _builtLook = 0;
            continue;
        }
        // The mesh has one texture, that of the last cell drawn, which is why the tiles must share
        // it.
        _texture = view.texture;
        const Vec2 middle{static_cast<float>(painted.cell.x) + 0.5f, static_cast<float>(painted.cell.y) + 0.5f};
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vec2 corner : kCorners) {
            const Vec3 local{Lerp(bounds.min.x, bounds.max.x, corner.x), Lerp(bounds.min.y, bounds.max.y, corner.y)};
            // Counted in cells, so that neighbours have the very same corners and no line shows between them.
            const Vec3 moved = painted.transform.Point(local);
            // With size 1 and a sprite one unit wide about its centre, cell 3 ends at 3.5 + 0.5
            // and cell 4 begins at 4.5 - 0.5: both are exactly 4.
            const Vec2 at = middle + Vec2{OnGrid(moved.x / size.x), OnGrid(moved.y / size.y)};
            vertices.push_back(
                {Vec3(at * size.XY()), view.uv.Min() + view.uv.Size() * corner, Rgba8::From(painted.color), {}});
        }
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    _mesh.SetVertices(vertices);
    _mesh.SetIndices(indices);
    return &_mesh;
}

}  // namespace quenrel

#include "Engine/Graphics/TileMap.h"

#include "Engine/Scene/Node.h"

namespace quenrel {

void TileMap::SetTile(Cell cell, std::shared_ptr<const Tile> tile) {
    if (tile) {
        _cells[cell] = {std::move(tile), kWhite, {}};
    } else if (_cells.erase(cell) == 0) {
        return;
    }
    LookChanged();
}

std::shared_ptr<const Tile> TileMap::GetTile(Cell cell) const {
    const auto found = _cells.find(cell);
    return found == _cells.end() ? nullptr : found->second.tile;
}

void TileMap::SetCellColor(Cell cell, Color color) {
    const auto found = _cells.find(cell);
    if (found == _cells.end() || found->second.color == color) return;
    found->second.color = color;
    LookChanged();
}

Color TileMap::GetCellColor(Cell cell) const {
    const auto found = _cells.find(cell);
    return found == _cells.end() ? kWhite : found->second.color;
}

void TileMap::SetCellTransform(Cell cell, const Mat4& transform) {
    const auto found = _cells.find(cell);
    if (found == _cells.end() || found->second.transform == transform) return;
    found->second.transform = transform;
    LookChanged();
}

void TileMap::ClearAll() {
    if (_cells.empty()) return;
    _cells.clear();
    LookChanged();
}

Vec3 TileMap::CellSize() const {
    const Grid* grid = GetNode().GetAbove<Grid>();
    return grid ? grid->cellSize : Vec3{1, 1, 1};
}

Cell TileMap::WorldToCell(Vec3 world) const {
    const Vec3 size = CellSize(), local = GetNode().LocalPoint(world);
    auto index = [](float at, float size) {
        return size > 0 ? static_cast<int>(std::clamp(std::floor(at / size), -1e9f, 1e9f)) : 0;
    };
    return {index(local.x, size.x), index(local.y, size.y)};
}

Vec3 TileMap::CellToWorld(Cell cell) const {
    const Vec3 size = CellSize();
    return GetNode().WorldPoint({static_cast<float>(cell.x) * size.x, static_cast<float>(cell.y) * size.y});
}

Vec3 TileMap::CellCenterToWorld(Cell cell) const {
    const Vec3 size = CellSize();
    return GetNode().WorldPoint(
        {(static_cast<float>(cell.x) + 0.5f) * size.x, (static_cast<float>(cell.y) + 0.5f) * size.y});
}

Bounds TileMap::LocalBounds() const {
    const Vec3 size = CellSize();
    Bounds bounds;
    for (const auto& [cell, painted] : _cells) {
        bounds.Add(Vec3{static_cast<float>(cell.x) * size.x, static_cast<float>(cell.y) * size.y});
        bounds.Add(Vec3{static_cast<float>(cell.x + 1) * size.x, static_cast<float>(cell.y + 1) * size.y});
    }
    return bounds;
}

const Mesh* TileMap::GetMesh(float pixelsPerUnit) {
    if (_builtLook == LookVersion()) return &_mesh;
    _builtLook = LookVersion();
    const Vec3 size = CellSize();
    thread_local std::vector<Vertex> vertices;
    thread_local std::vector<uint32_t> indices;
    vertices.clear();
    indices.clear();
    for (const auto& [cell, painted] : _cells) {
        if (!painted.tile->sprite) continue;
        const Bounds bounds = painted.tile->sprite->LocalBounds();
        const Sprite::View view = painted.tile->sprite->At(bounds.Size().XY() * pixelsPerUnit);
        if (!view.texture) continue;
        _texture = view.texture;
        const Vec3 center{(static_cast<float>(cell.x) + 0.5f) * size.x, (static_cast<float>(cell.y) + 0.5f) * size.y};
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
            const Vec3 local{Lerp(bounds.min.x, bounds.max.x, corner.x), Lerp(bounds.min.y, bounds.max.y, corner.y)};
            vertices.push_back({center + painted.transform.Point(local),
                                view.uv.Min() + view.uv.Size() * corner,
                                Rgba8::From(painted.color),
                                {}});
        }
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    _mesh.SetVertices(vertices);
    _mesh.SetIndices(indices);
    return &_mesh;
}

}  // namespace quenrel

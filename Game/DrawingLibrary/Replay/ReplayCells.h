// The cells that a saved pixel stroke paints.
#pragma once

#include <span>
#include <vector>

#include "Engine/Graphics/TileMap.h"
#include "Game/DrawScripts/Strokes/LineDataForSave.h"

namespace quenrel {

struct ReplayCells {
    static constexpr size_t kMostCells = 100'000;  // of one stroke; a whole pixel picture has a few hundred

    static bool IsSound(const LineDataForSave& saved);  // it has a cell size that one can paint with
    // In the order of painting; none unless it is sound. Old strokes have only their points.
    static std::vector<Cell> Of(const LineDataForSave& saved);

private:
    static std::vector<Cell> PointsToCells(std::span<const Vec3> points, float cellSize);
};

}  // namespace quenrel

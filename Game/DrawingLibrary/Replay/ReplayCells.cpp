/*
 * Turns a saved pixel stroke into the cells to paint, in painting order. Stored cells are taken as
 * they are, and a stroke without them is traced from point to point on the grid. Both ways end at
 * the same upper limit.
 */
#include "Game/DrawingLibrary/Replay/ReplayCells.h"

#include <unordered_set>

#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"

namespace quenrel {

namespace {

constexpr float kSmallestCell = 1e-4f, kLargestCell = 100;

// A point of whole numbers names its cell already.
Cell CellOf(Vec3 point, float cellSize) {
    const auto isWhole = [](float value) { return std::abs(value - std::round(value)) < 0.001f; };
    // With cells of 0.05, the point (0.12, 0.07) gives 2.4 and 1.4 and so cell (2, 1), while (2,
    // 3) stays cell (2, 3).
    const float unit = isWhole(point.x) && isWhole(point.y) ? 1 : cellSize;
    return {RoundHalfEven(point.x / unit), RoundHalfEven(point.y / unit)};
}

}  // namespace

bool ReplayCells::IsSound(const LineDataForSave& saved) {
    // A cell size that is NaN fails both comparisons and is refused too.
    return saved.CellSize >= kSmallestCell && saved.CellSize <= kLargestCell && ReplayLineFactory::IsPlausible(saved);
}

std::vector<Cell> ReplayCells::Of(const LineDataForSave& saved) {
    if (!IsSound(saved)) return {};
    if (saved.Cells.empty()) return PointsToCells(saved.Points, saved.CellSize);
    std::vector<Cell> cells(std::min(saved.Cells.size(), kMostCells));
    for (size_t i = 0; i < cells.size(); ++i) cells[i] = {saved.Cells[i].x, saved.Cells[i].y};
    return cells;
}

// Straight rows of cells from point to point, each cell once.
std::vector<Cell> ReplayCells::PointsToCells(std::span<const Vec3> points, float cellSize) {
    if (points.empty()) return {};
    Cell at = CellOf(points[0], cellSize);
    std::vector<Cell> cells{at};
    std::unordered_set<Cell, CellHash> visited{at};
    size_t walked = 1;
    for (const Vec3 point : points) {
        const Cell to = CellOf(point, cellSize);
        const int dx = std::abs(to.x - at.x), dy = -std::abs(to.y - at.y);
        const int sx = to.x > at.x ? 1 : -1, sy = to.y > at.y ? 1 : -1;
        for (int error = dx + dy; at != to;) {
            // Steps are counted, not new cells, so a stroke that runs to and fro over the same few
            // cells also comes to an end.
            if (++walked > kMostCells) return cells;
            // From (0, 0) to (-2, 1) the error starts at 2 - 1 = 1. The first step moves x alone,
            // to (-1, 0), and the second moves both, to (-2, 1).
            const int twice = 2 * error;
            if (twice > dy) error += dy, at.x += sx;
            if (twice < dx) error += dx, at.y += sy;
            if (visited.insert(at).second) cells.push_back(at);
        }
    }
    return cells;
}

}  // namespace quenrel

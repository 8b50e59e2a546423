#include "Game/Robot/Tracing/PixelWays.h"

#include <set>

#include "Game/GuidedDrawing/Templates/SvgPath.h"

namespace quenrel {

namespace {

constexpr int kReach = 17;  // cells from the middle of the page to its sides

using RowAndColumn = std::pair<int, int>;

// Of a square of so many cells, from its lower left one.
Vec2 MiddleOf(RowAndColumn cell, int side) {
    const float half = static_cast<float>(side) / 2;
    return Vec2{static_cast<float>(cell.second) + half, static_cast<float>(cell.first) + half} * kPixelCell;
}

bool IsInside(const std::vector<Vec2>& shape, Vec2 p) {
    bool isInside = false;
    for (size_t i = 0; i < shape.size(); ++i) {
        const Vec2 a = shape[i], b = shape[(i + 1) % shape.size()];
        if ((a.y <= p.y) != (b.y <= p.y) && p.x < Lerp(a.x, b.x, (p.y - a.y) / (b.y - a.y))) isInside = !isInside;
    }
    return isInside;
}

std::vector<RowAndColumn> Square(RowAndColumn corner, int side) {
    std::vector<RowAndColumn> cells;
    for (int i = 0; i < side * side; ++i) cells.emplace_back(corner.first + i / side, corner.second + i % side);
    return cells;
}

}  // namespace

PixelWays::PixelWays(const std::vector<std::vector<Vec2>>& shapes, int brush) {
    std::set<RowAndColumn> cells;
    for (const RowAndColumn& cell : Square({-kReach, -kReach}, 2 * kReach)) {
        const auto holds = [&](const auto& shape) { return IsInside(shape, MiddleOf(cell, 1)); };
        if (std::ranges::any_of(shapes, holds)) cells.insert(cell);
    }

    // Wherever the brush fits and has something left to paint; from neighbour to neighbour it stays on the paper.
    std::set<RowAndColumn> bare = cells;
    for (const RowAndColumn& corner : cells) {
        const std::vector<RowAndColumn> square = Square(corner, brush);
        if (!std::ranges::all_of(square, [&](RowAndColumn cell) { return cells.contains(cell); })) continue;
        size_t painted = 0;
        for (const RowAndColumn& cell : square) painted += bare.erase(cell);
        if (painted == 0) continue;
        const Vec2 middle = MiddleOf(corner, brush);
        const auto goesOn = std::ranges::find_if(strokes, [&](const std::vector<Vec2>& stroke) {
            const Vec2 way = middle - stroke.back();
            const bool isStraight = stroke.size() < 2 || std::abs(Cross(way, stroke[1] - stroke[0])) < 0.01f;
            return isStraight && way.Length() < 1.1f * kPixelCell;
        });
        (goesOn == strokes.end() ? strokes.emplace_back() : *goesOn).push_back(middle);
    }

    // A player would not leave these bare.
    for (const auto& [row, column] : bare) strokes.push_back({MiddleOf({row - brush / 2, column - brush / 2}, brush)});
    spills = static_cast<int>(bare.size());
}

}  // namespace quenrel

// A closed outline on a fine grid, where it can be said exactly on which side of a line a point lies. That is what
// keeps filling safe: no rounding ever turns two edges around.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

struct GridPoint {
    int32_t x = 0, y = 0;
    uint32_t vertex = 0;  // in the list of vertices

    bool IsAt(const GridPoint& o) const { return x == o.x && y == o.y; }
};

// Above 0 when the point lies to the left of the way from a to b, below 0 to the right, 0 on the line.
inline int64_t SideOf(const GridPoint& a, const GridPoint& b, const GridPoint& point) {
    return int64_t{b.x - a.x} * (point.y - a.y) - int64_t{b.y - a.y} * (point.x - a.x);
}

// False for an outline without any size, or with a point that isn't finite.
bool ToGrid(std::span<const Vec3> outline, std::vector<GridPoint>& points);

// Adds a corner wherever the outline crosses, touches or runs along itself, and a vertex for each new place.
void SplitWhereItMeetsItself(std::vector<GridPoint>& outline, std::vector<Vec3>& vertices);

}  // namespace quenrel

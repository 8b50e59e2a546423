#include "Engine/Spline/GridOutline.h"

#include <algorithm>
#include <cmath>

namespace quenrel {

namespace {

constexpr int kGridBits = 30;  // the products of two differences still fit into 64

}  // namespace

bool ToGrid(std::span<const Vec3> outline, std::vector<GridPoint>& points) {
    points.clear();
    Vec2 min{INFINITY, INFINITY}, max{-INFINITY, -INFINITY};
    for (const Vec3& point : outline) {
        if (!IsFinite(point)) return false;
        min = {std::min(min.x, point.x), std::min(min.y, point.y)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y)};
    }
    const double size = std::max(double{max.x} - min.x, double{max.y} - min.y);
    if (!(size > 0)) return false;
    // By a power of two, which keeps what is in line exactly in line.
    const double scale = std::exp2(kGridBits - 1 - std::ilogb(size));
    points.reserve(outline.size());
    for (const Vec3& point : outline) {
        points.push_back({static_cast<int32_t>((double{point.x} - min.x) * scale + 0.5),
                          static_cast<int32_t>((double{point.y} - min.y) * scale + 0.5),
                          static_cast<uint32_t>(points.size())});
    }
    return true;
}

namespace {

struct Edge {
    GridPoint from, to;  // as the outline goes
    int32_t left, right, bottom, top;

    Edge(const GridPoint& from, const GridPoint& to)
        : from(from),
          to(to),
          left(std::min(from.x, to.x)),
          right(std::max(from.x, to.x)),
          bottom(std::min(from.y, to.y)),
          top(std::max(from.y, to.y)) {}

    // Whether it passes the cell around a point. Of its rim, a cell has only the lower left corner.
    bool Passes(const GridPoint& cell) const {
        if (cell.x < left || cell.x > right || cell.y < bottom || cell.y > top) return false;
        const int64_t side = 2 * SideOf(from, to, cell), reach = int64_t{right} - left + top - bottom;
        if (std::abs(side) != reach) return std::abs(side) < reach;
        const bool goesUp = to.y > from.y, goesRight = to.x > from.x;
        return goesUp != goesRight && goesUp == (side < 0);
    }
    // How far along it a cell lies that it passes.
    int64_t Along(const GridPoint& cell) const {
        return std::abs(int64_t{cell.x} - from.x) + std::abs(int64_t{cell.y} - from.y);
    }
};

// The whole number nearest to start + way * part / all; halves go up, as with the cells. Exact.
int32_t PartOfWay(int32_t start, int32_t way, int64_t part, int64_t all) {
    if (all < 0) {
        part = -part;
        all = -all;
    }
    const __int128 twice = __int128{2} * part * way + all, divisor = __int128{2} * all;
    return start + static_cast<int32_t>(twice / divisor - (twice % divisor < 0));
}

// Adds the place where two edges properly cross, if they do.
void AddCrossing(const Edge& a, const Edge& b, std::vector<GridPoint>& points, std::vector<Vec3>& vertices) {
    if (a.left > b.right || b.left > a.right) return;
    const int64_t start = SideOf(a.from, a.to, b.from), end = SideOf(a.from, a.to, b.to);
    if ((start < 0) == (end < 0) || start == 0 || end == 0) return;
    const int64_t aStart = SideOf(b.from, b.to, a.from), aEnd = SideOf(b.from, b.to, a.to);
    if ((aStart < 0) == (aEnd < 0) || aStart == 0 || aEnd == 0) return;
    points.push_back({PartOfWay(b.from.x, b.to.x - b.from.x, start, start - end),
                      PartOfWay(b.from.y, b.to.y - b.from.y, start, start - end),
                      static_cast<uint32_t>(vertices.size())});
    const double share = static_cast<double>(start) / static_cast<double>(start - end);
    vertices.push_back(Lerp(vertices[b.from.vertex], vertices[b.to.vertex], static_cast<float>(share)));
}

}  // namespace

void SplitWhereItMeetsItself(std::vector<GridPoint>& outline, std::vector<Vec3>& vertices) {
    std::vector<Edge> edges;
    edges.reserve(outline.size());
    for (size_t i = 0; i < outline.size(); ++i) edges.emplace_back(outline[i], outline[(i + 1) % outline.size()]);

    // From bottom to top, each edge against those that reach as high as it begins.
    std::vector<GridPoint> places = outline;
    std::vector<const Edge*> byBottom, present;
    for (const Edge& edge : edges) byBottom.push_back(&edge);
    std::sort(byBottom.begin(), byBottom.end(), [](const Edge* a, const Edge* b) { return a->bottom < b->bottom; });
    for (const Edge* edge : byBottom) {
        for (size_t i = 0; i < present.size();) {
            if (present[i]->top < edge->bottom) {
                present[i] = present.back();
                present.pop_back();
            } else {
                AddCrossing(*edge, *present[i++], places, vertices);
            }
        }
        present.push_back(edge);
    }

    // Then every edge goes through the middle of each cell that it passes and that holds a corner or crossing. Since
    // all edges do, none can change sides with another.
    std::sort(places.begin(), places.end(),
              [](const GridPoint& a, const GridPoint& b) { return a.y != b.y ? a.y < b.y : a.x < b.x; });
    places.erase(
        std::unique(places.begin(), places.end(), [](const GridPoint& a, const GridPoint& b) { return a.IsAt(b); }),
        places.end());
    outline.clear();
    for (const Edge& edge : edges) {
        outline.push_back(edge.from);
        const size_t first = outline.size();
        auto place = std::lower_bound(places.begin(), places.end(), edge.bottom,
                                      [](const GridPoint& p, int32_t y) { return p.y < y; });
        for (; place != places.end() && place->y <= edge.top; ++place) {
            if (edge.Passes(*place) && !place->IsAt(edge.from) && !place->IsAt(edge.to)) outline.push_back(*place);
        }
        std::sort(outline.begin() + static_cast<ptrdiff_t>(first), outline.end(),
                  [&](const GridPoint& a, const GridPoint& b) { return edge.Along(a) < edge.Along(b); });
    }
}

}  // namespace quenrel

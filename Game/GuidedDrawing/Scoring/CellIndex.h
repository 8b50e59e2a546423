// Finds what lies at a place without looking at everything: an endless grid that knows the items of each cell.
#pragma once

#include <climits>
#include <vector>

#include "Engine/Base/Math.h"

namespace quenrel {

template <class Item>
class CellIndex {
public:
    explicit CellIndex(float cellSize) : _cellSize(cellSize), _first(256, -1) {}

    // Lists the item in every cell that the triangle touches. For a line two corners are the same, for a point all
    // three.
    void Add(Vec2 a, Vec2 b, Vec2 c, const Item& item) {
        // A little larger than it is, so that rounding never hides it from a point on its edge.
        const float rim = _cellSize * 1e-3f;
        const int top = CellOf(std::max({a.y, b.y, c.y}) + rim);
        for (int y = CellOf(std::min({a.y, b.y, c.y}) - rim); y <= top; ++y) {
            const float low = static_cast<float>(y) * _cellSize - rim;
            const float high = low + _cellSize + 2 * rim;
            float left = std::numeric_limits<float>::max(), right = -left;
            for (const auto& [from, to] : {std::pair(a, b), std::pair(b, c), std::pair(c, a)}) {
                if (std::max(from.y, to.y) < low || std::min(from.y, to.y) > high) continue;
                const float rise = to.y - from.y;
                for (const Vec2 end : {from, to}) {
                    const float share = rise == 0 ? 0 : (std::clamp(end.y, low, high) - from.y) / rise;
                    const float x = rise == 0 ? end.x : Lerp(from.x, to.x, share);
                    left = std::min(left, x);
                    right = std::max(right, x);
                }
            }
            if (left > right) continue;  // the rim alone reached this row
            for (int x = CellOf(left - rim); x <= CellOf(right + rim); ++x) Insert(x, y, item);
        }
    }

    // Whether the visitor answers true for an item of a cell within this reach; it may see an item several times.
    template <class Visitor>
    bool Any(Vec2 place, float reach, Visitor visit) const {
        const int left = std::max(CellOf(place.x - reach), _left), right = std::min(CellOf(place.x + reach), _right);
        const int bottom = std::max(CellOf(place.y - reach), _bottom), top = std::min(CellOf(place.y + reach), _top);
        for (int y = bottom; y <= top; ++y) {
            for (int x = left; x <= right; ++x) {
                for (int i = _first[Slot(x, y)]; i >= 0; i = _entries[static_cast<size_t>(i)].next) {
                    const Entry& entry = _entries[static_cast<size_t>(i)];
                    if (entry.x == x && entry.y == y && visit(entry.item)) return true;
                }
            }
        }
        return false;
    }

private:
    struct Entry {
        int x, y;
        int next;  // in the same slot
        Item item;
    };

    int CellOf(float coordinate) const { return static_cast<int>(std::floor(coordinate / _cellSize)); }
    size_t Slot(int x, int y) const {
        const uint32_t hash = static_cast<uint32_t>(x) * 73856093u ^ static_cast<uint32_t>(y) * 19349663u;
        return (hash ^ hash >> 15) & (_first.size() - 1);
    }
    void Insert(int x, int y, const Item& item) {
        if (_entries.size() == _first.size()) {
            _first.assign(_first.size() * 4, -1);
            for (size_t i = 0; i < _entries.size(); ++i) Link(i);
        }
        _left = std::min(_left, x);
        _right = std::max(_right, x);
        _bottom = std::min(_bottom, y);
        _top = std::max(_top, y);
        _entries.push_back({x, y, -1, item});
        Link(_entries.size() - 1);
    }
    void Link(size_t index) {
        Entry& entry = _entries[index];
        int& first = _first[Slot(entry.x, entry.y)];
        entry.next = first;
        first = static_cast<int>(index);
    }

    float _cellSize;
    std::vector<Entry> _entries;
    std::vector<int> _first;  // of each slot; as many as a power of two
    // The outermost cells with an item: however far a search reaches, it ends there.
    int _left = INT_MAX, _right = INT_MIN, _bottom = INT_MAX, _top = INT_MIN;
};

}  // namespace quenrel

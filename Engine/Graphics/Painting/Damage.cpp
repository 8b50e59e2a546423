#include "Engine/Graphics/Painting/Damage.h"

namespace quenrel {

namespace {

constexpr size_t kMostParts = 32;
// Drawing once more costs about as much as this many pixels.
constexpr float kCostOfAPart = 2000;

float Waste(const Rect& a, const Rect& b) { return Area(a.Union(b)) - Area(a) - Area(b); }

}  // namespace

Rect Whole(const Rect& r) {
    const Vec2 max = r.Max();
    return Rect::Between({std::floor(r.x), std::floor(r.y)}, {std::ceil(max.x), std::ceil(max.y)});
}

void Damage::Reset(int width, int height) {
    _all = {0, 0, static_cast<float>(width), static_cast<float>(height)};
    _parts.clear();
    _parts.reserve(kMostParts + 1);
}

void Damage::Add(const Rect& pixels) {
    Rect part = pixels.Intersection(_all);
    if (!(part.width > 0 && part.height > 0)) return;
    part = Whole(part);
    // One that takes another in has grown and may now be close to a third.
    for (size_t i = 0; i < _parts.size();) {
        if (Waste(_parts[i], part) < kCostOfAPart) {
            part = part.Union(_parts[i]);
            _parts.erase(_parts.begin() + static_cast<ptrdiff_t>(i));
            i = 0;
        } else {
            ++i;
        }
    }
    _parts.push_back(part);
    if (_parts.size() <= kMostParts) return;
    size_t closest = 0;
    for (size_t i = 1; i + 1 < _parts.size(); ++i) {
        if (Waste(_parts[i], part) < Waste(_parts[closest], part)) closest = i;
    }
    _parts.pop_back();
    const Rect merged = part.Union(_parts[closest]);
    _parts.erase(_parts.begin() + static_cast<ptrdiff_t>(closest));
    Add(merged);
}

// Both lists are walked side by side. Where they part, the nearest place is looked for at which they meet again; all
// that was passed over on the way is new, gone, or elsewhere in the order.
void Damage::AddDifferences(std::span<const Trace> before, std::span<const Trace> now) {
    constexpr size_t kFarthest = 64;
    size_t i = 0, k = 0;
    while (i < now.size() || k < before.size()) {
        if (i < now.size() && k < before.size() && now[i].id == before[k].id) {
            ++i, ++k;
            continue;
        }
        size_t nextI = now.size(), nextK = before.size();
        bool meet = false;
        for (size_t distance = 1; distance < kFarthest && !meet; ++distance) {
            for (size_t a = 0; a <= distance && !meet; ++a) {
                const size_t x = i + a, y = k + distance - a;
                meet = x < now.size() && y < before.size() && now[x].id == before[y].id;
                if (meet) nextI = x, nextK = y;
            }
        }
        for (; i < nextI; ++i) Add(now[i].pixels);
        for (; k < nextK; ++k) Add(before[k].pixels);
    }
}

}  // namespace quenrel

/*
 * Spreads the drawing of strokes over frames. DrawStrips cuts a strip from the low y side of the
 * last rectangle left, and puts all strokes on it before it cuts the next. Strips keeps the place
 * between calls, so the items must stay the same and in order until it returns true.
 */
#include "Engine/Graphics/Painting/Strips.h"

namespace quenrel {

namespace {

constexpr float kThinnest = 16;  // pixels

// As high as possible, but none of the strokes may take longer than there is time for.
Rect LowestStrip(std::span<const Item* const> items, const View& view, const Rect& part, float spareWork) {
    Rect strip = part;
    const auto isTooMuch = [&](const Item* item) { return item->Work(view, strip) > spareWork; };
    // A height of 100 goes to 50, 25 and at last 13, however heavy a stroke still is.
    while (strip.height > kThinnest && std::ranges::any_of(items, isTooMuch)) {
        strip.height = std::ceil(strip.height / 2);
    }
    return strip;
}

}  // namespace

float WorkOf(std::span<const Item* const> items, const View& view, const Rect& part) {
    float work = 0;
    for (const Item* item : items) work += item->Work(view, part);
    return work;
}

bool DrawStrips(std::span<const Item* const> items, const View& view, Strips& strips, bool isOnTop, float& spareWork) {
    auto& [left, strip, drawn] = strips;
    while (!left.empty() && spareWork > 0) {
        if (drawn == 0) {
            strip = LowestStrip(items, view, left.back(), spareWork);
            Gpu::ClipTo(strip);
            if (!isOnTop) Gpu::Clear(kClear);
        }
        // With work to spare at least one stroke is drawn, and the last may bring spareWork below
        // zero.
        const size_t first = drawn;
        while (drawn < items.size() && spareWork > 0) spareWork -= items[drawn++]->Work(view, strip);
        Item::Draw(items.subspan(first, drawn - first), view, strip);
        if (drawn < items.size()) return false;
        drawn = 0;
        left.back().y += strip.height;
        left.back().height -= strip.height;
        if (left.back().height <= 0) left.pop_back();
    }
    return left.empty();
}

}  // namespace quenrel

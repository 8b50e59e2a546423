#include "Engine/Graphics/Painting/Strips.h"

namespace quenrel {

namespace {

constexpr float kThinnest = 16;  // pixels
// The device begins with so many indices while we hand it the rest.
constexpr size_t kWorthBeginning = 60000;

// As much of it, from below, as there is work to spare for.
Rect FirstStrip(std::span<const Item* const> items, const View& view, const Rect& left, float spareWork) {
    Rect strip = left;
    while (strip.height > kThinnest && WorkOf(items, view, strip) > spareWork)
        strip.height = std::ceil(strip.height / 2);
    return strip;
}

void DrawStrip(std::span<const Item* const> items, const View& view, const Rect& strip) {
    size_t waiting = 0;
    for (const Item* item : items) {
        if (!view.ToPixels(item->World()).Overlaps(strip)) continue;
        item->Draw(view, strip);
        waiting += item->IndexCount();
        if (waiting < kWorthBeginning) continue;
        Gpu::Begin();
        waiting = 0;
    }
}

}  // namespace

float WorkOf(std::span<const Item* const> items, const View& view, const Rect& part) {
    float work = 0;
    for (const Item* item : items) work += item->Work(view, part);
    return work;
}

bool DrawStrips(std::span<const Item* const> items, const View& view, std::vector<Rect>& left, bool isOnTop,
                float& spareWork) {
    while (!left.empty() && spareWork > 0) {
        Rect& part = left.back();
        const Rect strip = FirstStrip(items, view, part, spareWork);
        Gpu::ClipTo(strip);
        if (!isOnTop) Gpu::Clear(kClear);
        DrawStrip(items, view, strip);
        spareWork -= WorkOf(items, view, strip);
        part.y += strip.height;
        part.height -= strip.height;
        if (part.height <= 0) left.pop_back();
    }
    return left.empty();
}

}  // namespace quenrel

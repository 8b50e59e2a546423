#include "Engine/Graphics/Bitmap.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

namespace quenrel {

Bitmap::Bitmap(int width, int height, Rgba8 fill) : width(width), height(height) {
    if (width < 0 || height < 0) throw std::invalid_argument("A bitmap can't have a negative size");
    pixels.assign(static_cast<size_t>(width) * static_cast<size_t>(height), fill);
}

void Bitmap::Premultiply() {
    if (premultiplied) return;
    premultiplied = true;
    for (Rgba8& p : pixels) {
        if (p.a == 255) continue;
        auto times = [a = p.a](uint8_t channel) { return static_cast<uint8_t>((channel * a + 127) / 255); };
        p = {times(p.r), times(p.g), times(p.b), p.a};
    }
}

void Bitmap::Unpremultiply() {
    if (!premultiplied) return;
    premultiplied = false;
    for (Rgba8& p : pixels) {
        if (p.a == 255 || p.a == 0) continue;
        auto by = [a = p.a](uint8_t channel) {
            return static_cast<uint8_t>(std::min(255, (channel * 255 + a / 2) / a));
        };
        p = {by(p.r), by(p.g), by(p.b), p.a};
    }
}

void Bitmap::TakeFromCairo() {
    premultiplied = true;
    for (Rgba8& p : pixels) {
        const auto argb = std::bit_cast<uint32_t>(p);
        p = {static_cast<uint8_t>(argb >> 16), static_cast<uint8_t>(argb >> 8), static_cast<uint8_t>(argb),
             static_cast<uint8_t>(argb >> 24)};
    }
    for (int low = 0, high = height - 1; low < high; ++low, --high) {
        std::swap_ranges(&At(0, low), &At(0, low) + width, &At(0, high));
    }
}

}  // namespace quenrel

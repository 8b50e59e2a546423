#include "Engine/Graphics/Bitmap.h"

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

Bitmap FromCairo(const unsigned char* data, int width, int height, int stride) {
    Bitmap bitmap(width, height);
    bitmap.premultiplied = true;
    for (int y = 0; y < height; ++y) {
        const auto* from = reinterpret_cast<const uint32_t*>(data + static_cast<ptrdiff_t>(stride) * (height - 1 - y));
        Rgba8* to = &bitmap.pixels[static_cast<size_t>(y) * static_cast<size_t>(width)];
        for (int x = 0; x < width; ++x) {
            const uint32_t p = from[x];
            to[x] = {static_cast<uint8_t>(p >> 16), static_cast<uint8_t>(p >> 8), static_cast<uint8_t>(p),
                     static_cast<uint8_t>(p >> 24)};
        }
    }
    return bitmap;
}

}  // namespace quenrel

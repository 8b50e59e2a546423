// Pixels in memory. Row 0 is the bottom one, as everywhere y points up.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Engine/Base/Color.h"

namespace quenrel {

struct Bitmap {
    int width = 0, height = 0;
    std::vector<Rgba8> pixels;
    // Colours are straight. Only what Cairo painted comes with them multiplied by alpha already, which textures like.
    bool premultiplied = false;

    Bitmap() = default;
    Bitmap(int width, int height, Rgba8 fill = {0, 0, 0, 0});
    Rgba8& At(int x, int y) {
        return pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)];
    }
    const Rgba8& At(int x, int y) const { return const_cast<Bitmap*>(this)->At(x, y); }

    void Premultiply();
    void Unpremultiply();
    // What Cairo painted into these very pixels, as ARGB32 and from the top, becomes a bitmap like any other.
    void TakeFromCairo();
};

// From any thread, both of them.

// None for anything that isn't a sound PNG of at most 4096 x 4096.
std::optional<Bitmap> DecodePng(std::string_view bytes);
// Without an alpha channel when every pixel is opaque.
std::string EncodePng(const Bitmap& bitmap);

}  // namespace quenrel

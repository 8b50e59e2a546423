// A drawing of SVG files, and how it becomes a picture. All from any thread.
#pragma once

#include <string>
#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Data/Files.h"
#include "Engine/Graphics/Bitmap.h"

namespace quenrel {

struct PixelSize {
    int width = 0, height = 0;
    static PixelSize Of(Vec2 pixels);  // within what can be a picture
    bool operator==(const PixelSize&) const = default;
    size_t Bytes() const { return static_cast<size_t>(width) * static_cast<size_t>(height) * sizeof(Rgba8); }
};

struct SvgDrawing {
    std::vector<Path> files;  // lying over each other
    Vec2 size;                // natural
    float rim;
    bool hasPaint = false;  // only a cutout may
    std::string style{};
};

// Throws std::runtime_error when there is no reading a file.
Bitmap Rasterise(const SvgDrawing& drawing, PixelSize size, const std::string& ownStyle = "");
// What is shown of it. With paint: all but the paint, and above it the paint alone, with clear rows between them.
Bitmap PictureOf(const SvgDrawing& drawing, PixelSize size);
inline constexpr int kRowsBetween = 2;

}  // namespace quenrel

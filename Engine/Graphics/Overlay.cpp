#include "Engine/Graphics/Overlay.h"

#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/OverlayPainter.h"

namespace quenrel {

namespace {

OverlayPainter::Picture gPicture;
Rect gClip;

}  // namespace

void Overlay::Begin() {
    gPicture.vertices.clear();
    gPicture.indices.clear();
    gPicture.pieces.clear();
    gClip = {0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
}

void Overlay::SetClip(const Rect& pixels) {
    const Vec2 screen = Screen::Size();
    const Vec2 min{std::clamp(std::round(pixels.x), 0.0f, screen.x), std::clamp(std::round(pixels.y), 0.0f, screen.y)};
    const Vec2 max{std::clamp(std::round(pixels.x + pixels.width), min.x, screen.x),
                   std::clamp(std::round(pixels.y + pixels.height), min.y, screen.y)};
    gClip = Rect::Between(min, max);
}

void Overlay::Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
                   std::span<const uint32_t> indices, const Mat4& toScreen, Color tint) {
    if (tint.a <= 0 || indices.empty() || gClip.width <= 0 || gClip.height <= 0) return;
    auto& pieces = gPicture.pieces;
    if (pieces.empty() || pieces.back().texture != texture || pieces.back().clip != gClip) {
        pieces.push_back({texture, gClip, gPicture.indices.size(), 0});
    }
    const auto first = static_cast<uint32_t>(gPicture.vertices.size());
    for (Vertex vertex : vertices) {
        vertex.position = toScreen.Point(vertex.position);
        if (tint != kWhite) vertex.color = Rgba8::From(vertex.color.ToColor() * tint);
        gPicture.vertices.push_back(vertex);
    }
    for (const uint32_t index : indices) gPicture.indices.push_back(first + index);
    pieces.back().count += indices.size();
}

void Overlay::End() {}

const OverlayPainter::Picture& OverlayPainter::Current() { return gPicture; }

}  // namespace quenrel

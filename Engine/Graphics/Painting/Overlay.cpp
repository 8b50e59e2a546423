/*
 * Collects the shapes of the UI in lists shared by all functions here, finds where they differ
 * from the last frame's, and draws the parts asked for. Begin empties the lists; each Draw turns
 * its vertices into screen pixels and adds a shape and a trace, which is a hash with a rectangle.
 * AddChanges comes between the last Draw and the first Paint, because it also marks the vertices
 * as not yet sent. Nothing is locked, so the calls mustn't run at the same time.
 */
#include "Engine/Graphics/Painting/Overlay.h"

#include <cstring>

#include "Engine/Base/Hash.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Graphics/Painting/Gpu.h"
#include "Engine/Graphics/Painting/OverlayPainter.h"

namespace quenrel {

namespace {

// One call of Draw.
struct Shape {
    // Held here because the drawing comes later, when the caller may have let go of it.
    std::shared_ptr<Texture> texture;
    Rect clip;
    Rect pixels;          // where it can be seen
    size_t first, count;  // of the indices
    bool isSmooth;        // some of its vertices have a rim
    bool isExact;         // its texture lies pixel on pixel
};

std::vector<Vertex> gVertices;
std::vector<uint32_t> gIndices;
std::vector<Shape> gShapes;
std::vector<Trace> gTraces, gLastTraces;
Rect gClip;
bool gIsSent = false;  // the vertices and indices to the device

template <class T>
uint64_t HashOf(std::span<const T> data, uint64_t hash) {
    // With this at most four bytes remain after the words of eight: 36 bytes are four such words
    // and one half.
    static_assert(sizeof(T) % sizeof(uint32_t) == 0);
    const auto bytes = std::as_bytes(data);
    size_t i = 0;
    for (; i + sizeof(uint64_t) <= bytes.size(); i += sizeof(uint64_t)) {
        uint64_t word;
        std::memcpy(&word, &bytes[i], sizeof word);
        hash = Stir(hash, word);
    }
    if (i < bytes.size()) {
        uint32_t word;
        std::memcpy(&word, &bytes[i], sizeof word);
        hash = Stir(hash, word);
    }
    return hash;
}

// A rim's length is in pixels already; only its direction goes along.
Rim Turned(Rim rim, const Mat4& toScreen) {
    const Vec3 old{static_cast<float>(rim.x), static_cast<float>(rim.y)};
    // Turned by a quarter to the left, (3, 4) becomes (-4, 3), even if the matrix also doubles
    // sizes.
    const Vec2 way = toScreen.Direction(old).XY().Normalized() * old.Length();
    rim.x = static_cast<int8_t>(way.x);
    rim.y = static_cast<int8_t>(way.y);
    return rim;
}

// Most pictures and texts of a UI are made at the size at which they are shown.
bool IsExact(const Texture& texture, std::span<const Vertex> vertices) {
    if (texture.GetFilter() != Filter::Bilinear) return false;
    const Vec2 size{static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
    // Where the texture's corner would lie: for a width of 64, a vertex at 110 with u = 0.5 puts
    // it at 78. All the others have to agree with that, rounded to a whole pixel; one at 150 with
    // u = 1 gives 86, so the texture is stretched.
    const Vec2 first = vertices[0].position.XY() - vertices[0].uv * size;
    const Vec2 shift{std::round(first.x), std::round(first.y)};
    return std::ranges::all_of(vertices, [&](const Vertex& v) {
        const Vec2 off = v.position.XY() - v.uv * size - shift;
        return std::abs(off.x) < 0.02f && std::abs(off.y) < 0.02f;
    });
}

}  // namespace

void Overlay::Begin() {
    gVertices.clear();
    gIndices.clear();
    gShapes.clear();
    gTraces.clear();
    SetClip({0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())});
}

void Overlay::SetClip(const Rect& pixels) {
    const Rect all{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    const Vec2 max = pixels.Max();
    // The edges are rounded, not the size, so that rectangles with a common edge still meet: 10.4
    // to 20.6 becomes 10 to 21.
    gClip = Rect::Between({std::round(pixels.x), std::round(pixels.y)}, {std::round(max.x), std::round(max.y)})
                .Intersection(all);
}

void Overlay::Draw(const std::shared_ptr<Texture>& texture, std::span<const Vertex> vertices,
                   std::span<const uint32_t> indices, const Mat4& toScreen, Color tint) {
    if (tint.a <= 0 || indices.empty() || gClip.width <= 0 || gClip.height <= 0) return;
    const size_t first = gVertices.size();
    Vec2 min{1e9f, 1e9f}, max = -min;
    bool isSmooth = false;
    // Moving and even scaling leave a rim's direction alone. Half a turn has equal scales too, but
    // they are negative, hence the last test.
    const bool turns = toScreen.at(0, 1) != 0 || toScreen.at(1, 0) != 0 || toScreen.at(0, 0) != toScreen.at(1, 1) ||
                       toScreen.at(0, 0) < 0;
    for (Vertex vertex : vertices) {
        vertex.position = toScreen.Point(vertex.position);
        vertex.position.z = 0;
        const Vec2 at = vertex.position.XY();
        min = {std::min(min.x, at.x), std::min(min.y, at.y)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y)};
        if (vertex.rim.side != 0) {
            if (turns) vertex.rim = Turned(vertex.rim, toScreen);
            isSmooth = true;
        }
        if (tint != kWhite) vertex.color = Rgba8::From(vertex.color.ToColor() * tint);
        gVertices.push_back(vertex);
    }
    const Rect pixels = Grown(Rect::Between(min, max), 1).Intersection(gClip);
    if (!(pixels.width > 0 && pixels.height > 0)) {  // scrolled out of view
        // The vertices were needed to find the bounds; no index points to them yet, so they can
        // simply go again.
        gVertices.resize(first);
        return;
    }
    // Looks into the shared list, so nothing may be added to that before the hash is done.
    const auto shape = std::span<const Vertex>(gVertices).subspan(first);
    gShapes.push_back(
        {texture, gClip, pixels, gIndices.size(), indices.size(), isSmooth, texture && IsExact(*texture, shape)});
    // All shapes share one list of vertices, so the indices move up by those before.
    for (const uint32_t index : indices) gIndices.push_back(static_cast<uint32_t>(first) + index);

    uint64_t hash = HashOf(shape, indices.size());
    // The caller's own indices, not the shifted ones: otherwise one more letter in an early text
    // would change the hash of each shape after it.
    hash = HashOf(indices, hash);
    hash = HashOf(std::span<const Rect>(&gClip, 1), hash);
    if (texture) hash = Stir(hash, texture->Version());
    gTraces.push_back({hash, pixels});
}

void OverlayPainter::AddChanges(Damage& damage) {
    damage.AddDifferences(gLastTraces, gTraces);
    // A copy, since a frame without a Begin compares the same traces again and has to find no
    // difference.
    gLastTraces = gTraces;
    gIsSent = false;
}

void OverlayPainter::Stop() {
    Overlay::Begin();
    gLastTraces.clear();
}

void OverlayPainter::Paint(const Rect& part) {
    // Sent with the first part that is painted; further parts of the frame use the same.
    if (!std::exchange(gIsSent, true)) Gpu::SetLoose(gVertices, gIndices);
    const Mat4 toClip =
        Mat4::Ortho(0, static_cast<float>(Screen::Width()), 0, static_cast<float>(Screen::Height()), -1, 1);
    for (size_t i = 0; i < gShapes.size();) {
        const Shape& shape = gShapes[i++];
        if (!shape.pixels.Overlaps(part)) continue;
        size_t count = shape.count;
        bool isSmooth = shape.isSmooth;
        // Neighbours that look alike go along.
        for (; i < gShapes.size() && gShapes[i].texture == shape.texture && gShapes[i].clip == shape.clip &&
               gShapes[i].isExact == shape.isExact;
             ++i) {
            count += gShapes[i].count;
            isSmooth |= gShapes[i].isSmooth;
        }
        Ink ink;
        if (isSmooth) ink.features |= Ink::kSmooth;
        if (shape.texture) {
            ink.features |= Ink::kTextured;
            ink.texture = Gpu::Use(*shape.texture);
            ink.isExact = shape.isExact;
        }
        Gpu::ClipTo(shape.clip.Intersection(part));
        Gpu::DrawLoose(shape.first, count, toClip, ink);
    }
}

}  // namespace quenrel

/*
 * Draws the files of an SvgDrawing over each other with librsvg, into a Cairo surface that lies on
 * the bitmap's own pixels. PictureOf chooses between a plain picture and one with the paint set
 * apart, for which the drawing is rasterised twice and the two results are compared. A file that
 * can't be parsed or rendered ends in a std::runtime_error with the library's message.
 */
#include "Engine/Graphics/SvgDrawing.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <sstream>

namespace quenrel {

namespace {

constexpr int kLargestSide = 4096;

// Pairs a C object with the function that frees it, so that it is released when an exception
// passes too.
template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

// Everything in white, filled and with wide lines: what a sticker is cut out of.
std::string RimStyle(float width) {
    std::ostringstream style;
    // The !important is there to win over what the file sets itself. A stroke is centred on its
    // outline, so a width of 6 reaches 3 units beyond the shape.
    style << "* { fill: #fff !important; stroke: #fff !important; stroke-width: " << width
          << " !important; stroke-linejoin: round !important; stroke-linecap: round !important;"
          << " filter: none !important; }";
    return std::move(style).str();
}

// Paint is where the drawing differs when `currentColor` is white and when it is black. Laid over each other, the two
// parts give exactly the drawing again.
Bitmap RasteriseWithPaintApart(const SvgDrawing& drawing, PixelSize size) {
    const Bitmap white = Rasterise(drawing, size, "svg { color: #fff }");
    Bitmap both = Rasterise(drawing, size, "svg { color: #000 }");
    // The rest keeps the first rows and the paint follows after the gap: at a height of 50 the
    // paint starts at row 52 of 102. The width stays the same, so the resize leaves the existing
    // pixels in place.
    both.height = 2 * size.height + kRowsBetween;
    both.pixels.resize(PixelSize{both.width, both.height}.Bytes() / sizeof(Rgba8), {0, 0, 0, 0});
    // Taken after the resize, which may move the pixels.
    Rgba8* const paint = &both.At(0, size.height + kRowsBetween);
    for (size_t i = 0; i < white.pixels.size(); ++i) {
        Rgba8& rest = both.pixels[i];
        const int share = std::min<int>(white.pixels[i].g - rest.g, rest.a);
        if (share <= 0) continue;
        rest.a = static_cast<uint8_t>(rest.a - share);
        // The paint is meant to lie beneath the rest, so its alpha is divided by what the rest
        // lets through. With alpha 255 and a difference of 128 the rest keeps 127, and the paint
        // gets 128 * 255 / 128 = 255. A share is at least 1 here, so rest.a is at most 254 and the
        // divisor isn't zero.
        const auto alpha = static_cast<uint8_t>(share * 255 / (255 - rest.a));
        paint[i] = {alpha, alpha, alpha, alpha};
    }
    return both;
}

}  // namespace

PixelSize PixelSize::Of(Vec2 pixels) {
    const auto side = [](float length) {
        // The 0.01 keeps a rounding error from costing a pixel: 64.005 gives 64, 64.5 gives 65.
        // Infinity and NaN give 1, as they have no int value.
        return std::isfinite(length) ? std::clamp(static_cast<int>(std::ceil(length - 0.01f)), 1, kLargestSide) : 1;
    };
    return {side(pixels.x), side(pixels.y)};
}

Bitmap Rasterise(const SvgDrawing& drawing, PixelSize size, const std::string& ownStyle) {
    Bitmap bitmap(size.width, size.height);
    // Cairo writes straight into the vector's memory, so bitmap.pixels mustn't be resized while
    // the surface is in use.
    const Owned<cairo_surface_t> surface(
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(bitmap.pixels.data()), CAIRO_FORMAT_ARGB32,
                                            size.width, size.height, size.width * static_cast<int>(sizeof(Rgba8))),
        cairo_surface_destroy);
    const Owned<cairo_t> context(cairo_create(surface.get()), cairo_destroy);
    // Maps the natural size onto the whole bitmap, each axis by itself; from here on everything is
    // placed in natural units.
    cairo_scale(context.get(), size.width / static_cast<double>(drawing.size.x),
                size.height / static_cast<double>(drawing.size.y));
    const RsvgRectangle place{0, 0, static_cast<double>(drawing.size.x), static_cast<double>(drawing.size.y)};

    auto draw = [&](const Path& file, const std::string& style) {
        const std::string svg = Files::Read(file);
        GError* error = nullptr;
        const Owned<RsvgHandle> handle(
            rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error),
            [](RsvgHandle* h) { g_object_unref(h); });
        if (handle && !style.empty()) {
            rsvg_handle_set_stylesheet(handle.get(), reinterpret_cast<const guint8*>(style.data()), style.size(),
                                       nullptr);
        }
        if (handle && rsvg_handle_render_document(handle.get(), context.get(), &place, &error)) return;
        // Copied before g_clear_error frees the message.
        const std::string reason = error ? error->message : "unknown error";
        g_clear_error(&error);
        throw std::runtime_error(reason);
    };
    // The rims of all files come first, so that no file's paper covers another file's drawing.
    for (const Path& file : drawing.files) {
        if (drawing.rim > 0) draw(file, RimStyle(drawing.rim));
    }
    for (const Path& file : drawing.files) draw(file, ownStyle);
    // Cairo may hold back drawing until it is flushed, so this comes before the pixels are used
    // directly.
    cairo_surface_flush(surface.get());
    bitmap.TakeFromCairo();
    return bitmap;
}

Bitmap PictureOf(const SvgDrawing& drawing, PixelSize size) {
    // The drawing's own style counts only without paint; with paint, the two colour sheets are
    // used in its place.
    return drawing.hasPaint ? RasteriseWithPaintApart(drawing, size) : Rasterise(drawing, size, drawing.style);
}

}  // namespace quenrel

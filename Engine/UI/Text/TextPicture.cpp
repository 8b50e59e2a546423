#include "Engine/UI/Text/TextPicture.h"

#include <pango/pangocairo.h>

namespace quenrel {

namespace {

struct Box {
    float left = 1e9f, right = -1e9f, bottom = 1e9f, top = -1e9f;
};

// All that is inked, rim and smooth edges included.
Box InkOf(const TextLayout& layout, const std::vector<Vec2>& starts, float scale, float rim) {
    Box box;
    const float unit = scale / PANGO_SCALE, edge = rim * scale + 1;
    for (size_t i = 0; i < starts.size(); ++i) {
        PangoRectangle ink, logical;
        pango_layout_line_get_extents(layout.Lines()[i].line, &ink, &logical);
        if (ink.width <= 0 || ink.height <= 0) continue;
        const auto at = [&](int value) { return static_cast<float>(value) * unit; };
        box.left = std::min(box.left, starts[i].x + at(ink.x) - edge);
        box.right = std::max(box.right, starts[i].x + at(ink.x + ink.width) + edge);
        const int farthest = 2 * logical.height;  // from the baseline: accents can be heaped up without end
        box.top = std::max(box.top, starts[i].y - at(std::max(ink.y, -farthest)) + edge);
        box.bottom = std::min(box.bottom, starts[i].y - at(std::min(ink.y + ink.height, farthest)) - edge);
    }
    return box;
}

}  // namespace

TextPicture TextPicture::Draw(const TextLayout& layout, const std::vector<Vec2>& starts, float scale, float rim) {
    TextPicture picture;
    const Box box = InkOf(layout, starts, scale, rim);
    if (box.left >= box.right) return picture;
    picture.left = static_cast<int>(std::floor(box.left));
    picture.bottom = static_cast<int>(std::floor(box.bottom));
    picture.width = static_cast<int>(std::ceil(box.right)) - picture.left;
    picture.height = static_cast<int>(std::ceil(box.top)) - picture.bottom;

    const int layers = rim > 0 ? 2 : 1;
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, picture.width, picture.height * layers);
    cairo_t* cairo = cairo_create(surface);
    for (int layer = 0; layer < layers; ++layer) {
        const bool isRim = layer + 1 < layers;
        for (size_t i = 0; i < starts.size(); ++i) {
            cairo_save(cairo);
            cairo_translate(cairo, starts[i].x - static_cast<float>(picture.left),
                            static_cast<float>(picture.bottom + picture.height * (layer + 1)) - starts[i].y);
            cairo_scale(cairo, scale, scale);
            cairo_move_to(cairo, 0, 0);
            if (isRim) {
                pango_cairo_layout_line_path(cairo, layout.Lines()[i].line);
                cairo_set_line_width(cairo, 2 * rim);
                cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
                cairo_stroke(cairo);
            } else {
                pango_cairo_show_layout_line(cairo, layout.Lines()[i].line);
            }
            cairo_restore(cairo);
        }
    }
    cairo_destroy(cairo);
    cairo_surface_flush(surface);

    picture.bitmap = Bitmap(picture.width, picture.height * layers, {255, 255, 255, 0});
    const unsigned char* row = cairo_image_surface_get_data(surface);
    for (int y = picture.bitmap.height; y-- > 0; row += cairo_image_surface_get_stride(surface)) {
        for (int x = 0; x < picture.width; ++x) picture.bitmap.At(x, y).a = row[x];
    }
    cairo_surface_destroy(surface);
    return picture;
}

}  // namespace quenrel

/*
 * Turns a card's settings into a mesh: an outline in ink, a strip of paper inside it, the paint,
 * and a ring when focused. LookNow settles sizes and colours first; Fill draws from that look and
 * keeps it in _filled. The widths of line, strip and pool are brought to whole pixels before the
 * nested shapes are derived from one another.
 */
#include "Engine/UI/Graphic.h"

namespace quenrel {

namespace {

constexpr float kUneven = 1.18f;
constexpr float kRingGap = 10, kRingWidth = 8;

Rect Inset(const Rect& r, float left, float right, float top, float bottom) {
    return {r.x + left, r.y + bottom, r.width - left - right, r.height - top - bottom};
}
Rect Inset(const Rect& r, float by) { return Inset(r, by, by, by, by); }

}  // namespace

Card::Look Card::LookNow() const {
    const float height = Area().height, width = Area().width;
    const bool round = radius < 0;
    Look look{
        ink,    chosen ? kChosenPaint : paint, paper, line, pool * (1 - pressed), radius, crescent, uneven && !round,
        focused};
    // Negative makes the ends round, up to 1 is a share of the height, above that it is units: at
    // height 80, 0.25 gives 20 and 12 stays 12.
    look.radius = round ? std::min(width, height) / 2 : radius <= 1 ? radius * height : radius;
    if (LooksDisabled()) look.ink = kDisabledInk, look.paint = kDisabledPaint, look.focused = false;
    if (look.paint == paper || line <= 0) look.crescent = 0;
    return look;
}

// The full pool below the body counts even while pressing shrinks the drawn one, so the area
// doesn't change under the finger.
Rect Card::TouchArea() const { return Inset(Area(), 0, 0, 0, -pool); }

void Card::Fill(UiMesh& mesh, float pixelsPerUnit) {
    _filled = LookNow();
    const Look& look = _filled;
    const float pixel = 1 / pixelsPerUnit;
    const auto onPixels = [=](float length) {
        // At 2 pixels a unit, 1.3 becomes 1.5 and 0.1 becomes 0.5: a thin line doesn't vanish, and
        // 0 stays 0.
        return length > 0 ? std::max(1.0f, std::round(length / pixel)) * pixel : 0;
    };
    const float line = onPixels(look.line), crescent = onPixels(look.crescent), pool = onPixels(look.pool);
    const auto corners = [&](float less) {
        return UiMesh::Corners{std::max(0.0f, look.radius - less), look.uneven ? kUneven : 1};
    };

    const Rect area = UiMesh::OnPixels(Area(), pixelsPerUnit), body = Inset(area, 0, 0, 0, -pool);
    const Rect face = Inset(area, line), paint = Inset(face, crescent, 0, crescent, 0);
    // Frames, not whole shapes one over the other: each pixel is painted once, and a card can fade. They overlap a
    // little, so that nothing shines through between two colours.
    const float overlap = 1.5f * pixel;
    if (look.paint.a == 0) return mesh.AddFrame(body, corners(0), face, corners(line), look.ink, true);  // only a line
    if (line > 0) mesh.AddFrame(body, corners(0), Inset(face, overlap), corners(line + overlap), look.ink);
    if (crescent > 0) {
        mesh.AddFrame(face, corners(line), Inset(paint, overlap), corners(line + crescent / 2 + overlap), look.paper);
    }
    // Only the left and top sides were moved in by the crescent, so the corners lose half of it.
    mesh.AddRounded(paint, corners(line + crescent / 2), look.paint);
    if (look.focused) {
        const Rect outer = Inset(body, -kRingGap - kRingWidth), inner = Inset(body, -kRingGap);
        mesh.AddFrame(outer, corners(-kRingGap - kRingWidth), inner, corners(-kRingGap), kFocusRing, true);
    }
}

}  // namespace quenrel

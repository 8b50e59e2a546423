/*
 * Turns a card's fields into the look of this moment and draws it from the outside in: ink, paper
 * crescent, paint, and a ring when focused. Fill keeps the look it drew in _filled; comparing that
 * with a fresh LookNow shows when the mesh is out of date.
 */
#include "Engine/UI/Graphic.h"

namespace quenrel {

namespace {

constexpr float kUneven = 1.18f;
constexpr float kRingGap = 10, kRingWidth = 8;
constexpr float kOverlap = 1;  // of neighbouring colours, so that nothing shines through between them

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
    // With a height of 100, 0.42 gives 42 units; a value above 1 is already in units.
    look.radius = round ? std::min(width, height) / 2 : radius <= 1 ? radius * height : radius;
    if (LooksDisabled()) look.ink = kDisabledInk, look.paint = kDisabledPaint, look.focused = false;
    // Paper on paper wouldn't show, so the crescent goes and the paint takes up the whole face.
    if (look.paint == paper) look.crescent = 0;
    return look;
}

Rect Card::TouchArea() const { return Inset(Area(), 0, 0, 0, -pool); }

void Card::Fill(UiMesh& mesh, float) {
    _filled = LookNow();
    const Look& look = _filled;
    const float uneven = look.uneven ? kUneven : 1;
    // Corners shrink with the inset to stay parallel: a radius of 42 becomes 36 inside a line of
    // 6. A negative inset, as for the ring, makes them rounder.
    const auto corners = [&](float less) { return UiMesh::Corners{std::max(0.0f, look.radius - less), uneven}; };

    const Rect body = Inset(Area(), 0, 0, 0, -look.pool);
    const Rect face = Inset(Area(), look.line);
    const float c = look.crescent;
    // Cut only at the left and the top, which leaves the crescent there.
    const Rect paint = Inset(face, c, 0, c, 0);
    // Frames, not whole shapes one over the other: each pixel is painted once, and a card can fade.
    if (look.line > 0) {
        mesh.AddFrame(body, corners(0), Inset(face, kOverlap), corners(look.line + kOverlap), look.ink);
    }
    if (c > 0) {
        mesh.AddFrame(face, corners(look.line), Inset(paint, kOverlap), corners(look.line + c / 2 + kOverlap),
                      look.paper);
    }
    mesh.AddRounded(paint, corners(look.line + c / 2), look.paint);
    if (look.focused) {
        const Rect outer = Inset(body, -kRingGap - kRingWidth), inner = Inset(body, -kRingGap);
        mesh.AddFrame(outer, corners(-kRingGap - kRingWidth), inner, corners(-kRingGap), kFocusRing, true);
    }
}

}  // namespace quenrel

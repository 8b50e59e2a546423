/*
 * Sets the gap in a sideways row so that the view's edge clearly cuts a button, and glides a
 * chosen button towards the middle. Both rebuild the layout before they measure.
 */
#include "Game/Avatar/Editor/TabRow.h"

#include "Engine/UI/Motion.h"

namespace quenrel {

namespace {

constexpr float kClearCut = 40;  // so much of a button on either side of the edge
constexpr float kGlideSeconds = 0.35f;

float WidthOf(const Node& node) { return Rectangle::Of(node)->Size().x; }

}  // namespace

void TabRow::CutThroughATab() {
    if (!_row) return;
    Rectangle& content = *Rectangle::Of(_row->GetNode());
    content.RebuildLayout();
    // `room` is what is left from a tab's start to the edge. With a width of 400, no padding and
    // tabs of 100, a gap of 12 leaves 64 for the fourth, which hides only 36 of it; a gap of 14
    // leaves 58 and hides 42, which will do. An edge that falls into a gap makes `room` negative
    // and fails too.
    const auto cutsClearly = [&](float gap) {
        float room = Width() - _row->padding.left;
        for (const Node* tab : _row->GetNode().Children()) {
            if (room < WidthOf(*tab)) return room >= kClearCut && WidthOf(*tab) - room >= kClearCut;
            room -= WidthOf(*tab) + gap;
        }
        return true;  // all of them are there
    };
    // Grows by one unit at a time, and ends at about the widest gap if none cuts clearly.
    float gap = _narrowestGap;
    while (gap < _widestGap && !cutsClearly(gap)) ++gap;
    _row->spacing = gap;
    content.RebuildLayout();
}

void TabRow::Reveal(const Node& tab) {
    if (!_row) return;
    Rectangle& content = *Rectangle::Of(_row->GetNode());
    content.RebuildLayout();
    const float middle = Rectangle::Of(tab)->AnchoredPosition().x;  // from where the row begins
    // Keeps the row from gliding past its ends; one that fits into the view stays at 0.
    const float offset = std::clamp(middle - Width() / 2, 0.0f, std::max(0.0f, content.Size().x - Width()));
    KillTweens(&content.GetNode());
    MoveXTo(content, -offset, kGlideSeconds);
}

}  // namespace quenrel

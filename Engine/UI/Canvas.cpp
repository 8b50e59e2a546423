/*
 * Keeps canvases fitted to the screen and settles the UI for a frame. UpdateAll refits them first
 * because layouts read the rectangles that result, then settles, lets scroll views move, and
 * settles again if one did.
 */
#include "Engine/UI/Canvas.h"

#include "Engine/UI/Passes/LayoutPass.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr float kHeight = 1080;

}  // namespace

float Canvas::PixelsPerUnit() { return Screen::FittedHeight() / kHeight; }

void Canvas::OnEnabled() {
    Rectangle::Ensure(GetNode());
    UiTree::Add(*this);
    FitScreen();
}

void Canvas::OnDisabled() { UiTree::Remove(*this); }

// A canvas below another one has its place there.
void Canvas::FitScreen() {
    if (_screen == Screen::Size()) return;
    _screen = Screen::Size();
    for (const Node* above = GetNode().Parent(); above; above = above->Parent()) {
        if (above->Place()) return;
    }
    // At a scale of 2, a screen of 3840 by 2160 pixels gives a rectangle of 1920 by 1080 units,
    // which the node's scale turns back into pixels.
    const float scale = PixelsPerUnit();
    Rectangle& rectangle = *Rectangle::Of(GetNode());
    rectangle.SetPivot({0.5f, 0.5f});
    rectangle.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rectangle.SetSizeDelta(_screen / scale);
    rectangle.SetAnchoredPosition(_screen * 0.5f);
    GetNode().SetLocalScale({scale, scale, 1});
}

Group::Sum Group::Above(const Node* node) {
    Sum sum;
    for (; node; node = node->Parent()) {
        const Group* group = node->Place() ? node->Get<Group>() : nullptr;
        if (!group || !group->IsActive()) continue;
        // Two groups of 0.5 make 0.25. One that ignores its parents still counts itself before the
        // walk ends.
        sum.alpha *= group->alpha;
        sum.interactable &= group->interactable;
        sum.catchesPointer &= group->catchesPointer && group->alpha > 0;
        if (group->ignoresParents) break;
    }
    return sum;
}

void Canvas::UpdateAll() {
    for (size_t i = 0; i < UiTree::Canvases().size(); ++i) UiTree::Canvases()[i]->FitScreen();
    LayoutPass::Settle();
    if (ScrollView::MoveAll()) LayoutPass::Settle();  // lists fill themselves as they are scrolled
}

}  // namespace quenrel

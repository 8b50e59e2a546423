/*
 * Lists the nodes under a pixel that want the pointer, topmost first. The point is carried down
 * the tree and converted into the space of each rectangle it enters, so turned and scaled ones
 * need no special care. Canvases, children and a rectangle's own parts are visited in the reverse
 * of drawing order, and that alone sorts the result.
 */
#include "Engine/UI/Passes/UiTree.h"
#include "Engine/UI/Pointer.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

// Being below the scroll view isn't enough: parts beside its content, still inside the view, don't
// count.
bool IsInList(const Node& node) {
    const ScrollView* list = node.GetAbove<ScrollView>();
    return list && list->Content() && node.IsBelow(list->Content()->GetNode());
}

struct Walker {
    std::vector<Node*>& hits;
    bool withCovers;
    bool isCovered = false;

    // The point is in the rectangle's own space. Muted: a group above wants no pointer, but one below may ignore that.
    void Visit(const Rectangle& rectangle, Vec2 point, bool muted) {
        const Rectangle::Branch& branch = UiTree::Of(rectangle);
        if (const Group* group = branch.group) {
            // Muting doesn't end the walk, since a group further down with `ignoresParents` can
            // lift it, even below one with an alpha of 0.
            muted = (muted && !group->ignoresParents) || !group->catchesPointer || group->alpha <= 0;
        }
        // Outside a clip nothing below can be hit, however far it reaches.
        if (branch.clip && !rectangle.LocalRect().Contains(point)) return;
        for (size_t i = branch.children.size(); i-- > 0;) {
            const Rectangle::Branch::Child& child = branch.children[i];
            // The box is in the parent's space, so the point is tested before it is converted. A
            // miss skips the whole branch, so the box must enclose everything there that can be
            // hit.
            if (!child.box.Contains(point) || UiTree::Of(*child.rectangle).canvas) continue;
            const Affine place = Affine::Of(child.rectangle->GetNode());
            // A flat transform has no inverse. A node scaled to 0 is one, such as one that waits
            // to pop in.
            if (!place.IsFlat()) Visit(*child.rectangle, place.Inverse().Point(point), muted);
        }
        // From here on, list entries under the point are dropped, in lower canvases too, while
        // other nodes are still found. The children were visited before and keep their hits.
        if (withCovers && branch.cover && !muted && rectangle.LocalRect().Contains(point)) isCovered = true;
        bool catches = branch.widget && branch.widget->CatchesPointer();
        for (const Graphic* graphic : branch.graphics) catches |= graphic->catchesPointer;
        if (!catches || muted || !UiTree::TouchArea(rectangle).Contains(point)) return;
        if (!isCovered || !IsInList(rectangle.GetNode())) hits.push_back(&rectangle.GetNode());
    }
};

}  // namespace

void Pointer::HitTest(Vec2 pixel, std::vector<Node*>& hits, bool withCovers) {
    hits.clear();
    UiTree::Refresh();
    Walker walker{hits, withCovers};
    const std::vector<Canvas*>& canvases = UiTree::Canvases();
    for (size_t i = canvases.size(); i-- > 0;) {
        const Node& node = canvases[i]->GetNode();
        const Affine toScreen = Affine::Of(node.ToWorld());
        // Groups above the canvas are not part of the walk, so their verdict is passed in as the
        // first `muted`.
        if (toScreen.IsFlat()) continue;
        walker.Visit(*Rectangle::Of(node), toScreen.Inverse().Point(pixel),
                     !Group::Above(node.Parent()).catchesPointer);
    }
}

}  // namespace quenrel

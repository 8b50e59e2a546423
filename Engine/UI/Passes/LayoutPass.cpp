/*
 * Brings sizes and layouts to rest before drawing. Settle works through two queues in rounds: new
 * sizes are told first, which can make layouts stale, then each stale layout is run from the
 * highest ancestor that its result may affect. A run goes over that branch four times, widths
 * before heights, because the height of a wrapped text depends on the width it was given. What
 * changes meanwhile is queued for the next round.
 */
#include "Engine/UI/Passes/LayoutPass.h"

#include "Engine/Base/Log.h"
#include "Engine/UI/Layout.h"

namespace quenrel {

namespace {

// Layouts that never agree with each other must not hold up the frame.
constexpr int kRounds = 8;

// Children come first, because a layout sums up what they ask for. Clearing the flag on the way
// down spares Settle a second run for stale layouts inside this branch.
void AskWidths(Rectangle& rectangle) {
    Rectangle::Branch& branch = UiTree::Of(rectangle);
    branch.layoutIsStale = false;
    for (const auto& child : branch.children) AskWidths(*child.rectangle);
    if (branch.layout) branch.layout->AskWidth();
}

void AskHeights(Rectangle& rectangle) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    for (const auto& child : branch.children) AskHeights(*child.rectangle);
    if (branch.layout) branch.layout->AskHeight();
}

// What a layout has placed grows no wider than the room it was given there.
void GiveWidths(Rectangle& rectangle, bool isInLayout = false) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    if (branch.fit && branch.fit->width) {
        // A text that prefers 700 but was given 250 by its row stays at 250, and a `widest` of 200
        // would lower that to 200. An ignored child got no width from the layout, so it isn't held
        // to the one it has.
        float preferred = LayoutGroup::WidthOf(rectangle).preferred;
        if (isInLayout && !(branch.element && branch.element->ignored))
            preferred = std::min(preferred, rectangle.Size().x);
        const float widest = branch.fit->widest;
        rectangle.SetSize({widest > 0 ? std::min(preferred, widest) : preferred, rectangle.Size().y});
    }
    // The rectangle's own width must be final before it is divided among the children, and theirs
    // before they divide it further.
    if (branch.layout) branch.layout->GiveWidths();
    for (const auto& child : branch.children) GiveWidths(*child.rectangle, branch.layout != nullptr);
}

void GiveHeights(Rectangle& rectangle) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    // Unlike the width, the height isn't held to what a surrounding layout gave.
    if (branch.fit && branch.fit->height) {
        rectangle.SetSize({rectangle.Size().x, LayoutGroup::HeightOf(rectangle).preferred});
    }
    if (branch.layout) branch.layout->GiveHeights();
    for (const auto& child : branch.children) GiveHeights(*child.rectangle);
}

bool PlacesChildren(const Rectangle& rectangle) {
    const Rectangle::Branch& branch = UiTree::Of(rectangle);
    return branch.layout || branch.fit;
}

Rectangle* Above(const Rectangle& rectangle) {
    const Node* parent = rectangle.GetNode().Parent();
    return parent ? Rectangle::Of(*parent) : nullptr;
}

bool gIsRunning = false;

// A new size is news for the layout around it, for the one inside, and for components that listen.
void TellOfSize(Rectangle& rectangle) {
    Rectangle::Branch& branch = UiTree::Of(rectangle);
    // Cleared before the listeners run, so that a size changed by one of them isn't lost.
    branch.sizeIsNew = false;
    if (!rectangle.GetNode().IsActive()) return;
    // A size that came from a layout doesn't make layouts stale again, or each run would ask for
    // the next. Listeners hear of it all the same.
    if (!std::exchange(branch.sizeIsLaidOut, false)) {
        UiTree::ContentChanged(rectangle);
        if (Rectangle* parent = Above(rectangle)) UiTree::ContentChanged(*parent);
    }
    // Counted by index with the size read anew, because a listener may add components and so
    // invalidate iterators.
    for (size_t i = 0; i < rectangle.GetNode().Components().size(); ++i) {
        Component* component = rectangle.GetNode().Components()[i].get();
        if (!component->IsActive()) continue;
        if (auto* listener = dynamic_cast<IRectListener*>(component)) {
            // One failing listener must not keep the news from the others.
            try {
                listener->OnRectChanged();
            } catch (...) {
                LogException("Node '" + rectangle.GetNode().Name() + "' failed with its new size");
            }
        }
    }
}

}  // namespace

bool LayoutPass::IsRunning() { return gIsRunning; }

void LayoutPass::Run(Rectangle& root) {
    gIsRunning = true;
    try {
        AskWidths(root);
        GiveWidths(root);
        AskHeights(root);
        GiveHeights(root);
    } catch (...) {
        LogException("Node '" + root.GetNode().Name() + "' can't be laid out");
    }
    gIsRunning = false;
}

void LayoutPass::Settle() {
    // If the rounds run out, what is still queued stays there for the next call.
    for (int round = 0; round < kRounds; ++round) {
        UiTree::Refresh();
        if (UiTree::Resized().empty() && UiTree::StaleLayouts().empty()) return;

        // The queue is swapped for an empty one, since telling can add to it. An entry may be gone
        // by the time it is reached, hence the check.
        for (const Ref<Rectangle>& rectangle : std::exchange(UiTree::Resized(), {})) {
            if (rectangle) TellOfSize(*rectangle);
        }
        for (const Ref<Rectangle>& rectangle : std::exchange(UiTree::StaleLayouts(), {})) {
            if (!rectangle || !std::exchange(UiTree::Of(*rectangle).layoutIsStale, false)) continue;
            if (!rectangle->GetNode().IsActive()) continue;  // it tells again when it is shown
            Rectangle* root = rectangle.Get();
            // The climb ends at the first ancestor with neither layout nor fit. A text in a row in
            // a fitting list on a plain panel is laid out from the list, because its new size can
            // change both.
            for (Rectangle* above = Above(*root); above && PlacesChildren(*above); above = Above(*above)) root = above;
            Run(*root);
        }
    }
}

}  // namespace quenrel

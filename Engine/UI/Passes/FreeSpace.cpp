/*
 * Finds out which parts of the screen are in use and where a box of a given size could go without
 * lying on them. Taken walks the canvases from the topmost down and collects boxes in pixels,
 * until a part that fills the screen and catches the pointer hides the rest. Nearest is plain
 * geometry: it takes such a list, or any other, and returns the closest free place or nothing.
 */
#include "Engine/UI/FreeSpace.h"

#include "Engine/UI/Passes/UiTree.h"
#include "Engine/UI/Widgets.h"

namespace quenrel {

namespace {

constexpr float kPlate = 200;  // cards up to this height have something to say as a whole

// From the top down, until something lies over all the rest.
struct Walker {
    FreeSpace::Kind kind = FreeSpace::Kind::All;
    std::vector<Rect> taken;
    Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
    bool isVeiled = false;

    // Boxes are cut to the screen and dropped if nothing remains: one from -50 to 50 counts as 0
    // to 50.
    void Add(const Rect& pixels) {
        const Rect seen = pixels.Intersection(screen);
        if (seen.width > 0 && seen.height > 0) taken.push_back(seen);
    }

    void Visit(const Rectangle& rectangle, const Affine& toScreen, bool catches) {
        const Node& node = rectangle.GetNode();
        const Rectangle::Branch& branch = UiTree::Of(rectangle);
        // A cover or a scroll view is left out with everything below it.
        if (branch.cover || node.Get<ScrollView>()) return;
        if (const Group* group = branch.group) {
            if (group->alpha <= 0) return;
            // A group can take the pointer away from what is below it, and `ignoresParents`
            // restores it only if that group catches the pointer itself.
            catches = (catches || group->ignoresParents) && group->catchesPointer;
        }
        // Later siblings lie on top, so they come first, and the rectangle's own parts follow its
        // children. Once veiled, what remains lies underneath and is skipped.
        for (size_t i = branch.children.size(); i-- > 0 && !isVeiled;) {
            const Rectangle& child = *branch.children[i].rectangle;
            // A canvas within a canvas has its own turn in Taken and would otherwise be counted
            // twice.
            if (!UiTree::Of(child).canvas) Visit(child, toScreen * Affine::Of(child.GetNode()), catches);
        }
        if (!isVeiled) VisitParts(rectangle, branch, toScreen, catches);
    }

    void VisitParts(const Rectangle& rectangle, const Rectangle::Branch& branch, const Affine& toScreen, bool catches) {
        const Rect place = toScreen.Box(rectangle.LocalRect());
        const bool fillsScreen = place.Intersection(screen) == screen;
        // A widget is taken as a whole, so its own graphics needn't be looked at. One that fills
        // the screen isn't added, as nothing would be left free; its graphics may veil the rest
        // instead.
        if (catches && !fillsScreen && branch.widget && branch.widget->CatchesPointer()) return Add(place);
        for (const Graphic* graphic : branch.graphics) {
            const auto* label = dynamic_cast<const Label*>(graphic);
            const bool isPlate = dynamic_cast<const Card*>(graphic) && rectangle.Size().y <= kPlate;
            // This comes before the check of the kind because a veil ends the walk for widgets
            // too. The loop goes on, so a text on the veil itself still counts.
            isVeiled |= catches && fillsScreen && graphic->catchesPointer;
            if (kind == FreeSpace::Kind::Widgets) continue;
            if (isPlate) Add(place);
            if (label && !label->GetText().empty()) Add(toScreen.Box(label->LetterBox()));
        }
    }
};

}  // namespace

std::vector<Rect> FreeSpace::Taken(Kind kind) {
    UiTree::Refresh();
    Walker walker;
    walker.kind = kind;
    const std::vector<Canvas*>& canvases = UiTree::Canvases();
    for (size_t i = canvases.size(); i-- > 0 && !walker.isVeiled;) {
        const Node& node = canvases[i]->GetNode();
        // The walk starts at the canvas, so the groups above it have to be summed up here.
        const Group::Sum above = Group::Above(node.Parent());
        if (above.alpha > 0) walker.Visit(*Rectangle::Of(node), Affine::Of(node.ToWorld()), above.catchesPointer);
    }
    return walker.taken;
}

// The nearest place has its sides at those of the area, of the wished place, or of something taken.
std::optional<Rect> FreeSpace::Nearest(const Rect& wished, const Rect& area, const std::vector<Rect>& taken) {
    // The furthest lower left corner at which the box still fits. If the box is larger than the
    // area this lies before `area.Min()`, every candidate fails and the result is empty.
    const Vec2 room = area.Max() - wished.Size();
    std::vector<float> lefts{wished.x, area.x, room.x}, bottoms{wished.y, area.y, room.y};
    // A box flush with a taken one has to pass as free, so this relies on Overlaps not counting a
    // shared edge. Wishing for 100 by 50 at 0 0 with 120 by 60 taken there offers 120 0 and 0 60
    // among others, and 0 60 is nearer.
    for (const Rect& rect : taken) {
        lefts.insert(lefts.end(), {rect.Max().x, rect.x - wished.width});
        bottoms.insert(bottoms.end(), {rect.Max().y, rect.y - wished.height});
    }
    std::optional<Rect> nearest;
    for (const float left : lefts) {
        for (const float bottom : bottoms) {
            const Rect place{left, bottom, wished.width, wished.height};
            const auto way = [&](const Rect& rect) { return Distance(rect.Min(), wished.Min()); };
            if (left < area.x || bottom < area.y || left > room.x || bottom > room.y) continue;
            // The cheap comparison comes before the search through the taken boxes. On a tie the
            // earlier candidate stays.
            if (nearest && way(*nearest) <= way(place)) continue;
            if (std::ranges::none_of(taken, [&](const Rect& rect) { return rect.Overlaps(place); })) nearest = place;
        }
    }
    return nearest;
}

}  // namespace quenrel

// What the painter, the pointer and the layout know about the tree of rectangles. It is kept, and brought up to date
// only where nodes say that they changed; so a list of a thousand tiles costs no more than what is seen of it.
#pragma once

#include <memory>
#include <vector>

#include "Engine/UI/Affine.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Graphic.h"

namespace quenrel {

class FitContent;
class LayoutElement;
class LayoutGroup;
class Selectable;

struct Rectangle::Branch {
    struct Child {
        Rectangle* rectangle;
        Rect box;  // around all that is drawn and touched at or below the child, in this node's space
    };
    std::vector<Child> children;  // those that are visible, in their order

    // The active components of the node.
    std::vector<Graphic*> graphics;
    Canvas* canvas = nullptr;
    Group* group = nullptr;
    Clip* clip = nullptr;
    Cover* cover = nullptr;
    Selectable* widget = nullptr;
    LayoutGroup* layout = nullptr;
    LayoutElement* element = nullptr;
    FitContent* fit = nullptr;

    Rect reach;  // what a box is for the parent, in the node's own space
    bool sizeIsNew = false, sizeIsLaidOut = false;
    bool layoutIsStale = false;
};

struct UiTree {
    static Rectangle::Branch& Of(const Rectangle& rectangle) { return *rectangle._branch; }

    static const std::vector<Canvas*>& Canvases();  // the active ones, the lowest first
    static void Add(Canvas& canvas);
    static void Remove(Canvas& canvas);
    // Brings everything below them up to date. While Version stays, nothing has moved, come or gone.
    static void Refresh();
    static uint64_t Version();

    // Where the pointer finds a rectangle: its graphics' shapes, and a border around widgets smaller than a finger.
    static Rect TouchArea(const Rectangle& rectangle);

    // For the layout: whose size has changed since it last looked, and whose content wants another one.
    static void SizeChanged(Rectangle& rectangle);
    static void ContentChanged(Rectangle& rectangle);
    static std::vector<Ref<Rectangle>>& Resized();
    static std::vector<Ref<Rectangle>>& StaleLayouts();

private:
    static uint8_t Refresh(Rectangle& rectangle);
};

}  // namespace quenrel

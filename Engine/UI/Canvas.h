// The UI lies over the screen: one canvas or several, drawn in their order over the world.
#pragma once

#include "Engine/Base/Fields.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// Its rectangle is the screen in canvas units: 1080 high and as wide as the screen's shape makes it, from 1440 (4:3)
// on; on a screen that is narrower still it is 1440 wide and higher. World units below it are pixels of the screen: the
// canvas's own node carries the scale. A canvas below another one keeps its place there and is drawn in its own order.
class Canvas : public Component {
public:
    int order = 0;            // a higher one lies above; among equals the younger one
    Ref<Camera> worldCamera;  // kept for who asks; the canvas never needs it
    FIELDS(order)

    // Everything below every canvas gets its final place now: layouts, glides, clamped lists. The frame loop does it
    // before each drawing.
    static void UpdateAll();
    static float PixelsPerUnit();  // of every canvas

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void FitScreen();
    Vec2 _screen;  // that it was last fitted to
};

// Fades, mutes and makes untouchable everything below it. Multiplies down the tree.
class Group : public Component {
public:
    float alpha = 1;             // at 0 nothing below it is there for the pointer either
    bool interactable = true;    // off: widgets below swallow taps, but don't look disabled
    bool catchesPointer = true;  // off: nothing below is there for the pointer at all
    bool ignoresParents = false;
    // What all groups on this node and above it make together.
    struct Sum {
        float alpha = 1;
        bool interactable = true, catchesPointer = true;
    };
    static Sum Above(const Node* node);
    FIELDS(alpha, interactable, catchesPointer, ignoresParents)
};

// Nothing below it is drawn or touched outside its rectangle.
class Clip : public Component {};

// Lies over the screen for a moment and lets the pointer through, but not to what lists show: nobody means a tile that
// he can't see.
class Cover : public Component {};

}  // namespace quenrel

// The UI lies over the screen: one canvas or several, drawn in their order after the world.
#pragma once

#include <vector>

#include "Engine/Graphics/Camera.h"
#include "Engine/UI/Rectangle.h"

namespace quenrel {

// Its rectangle is the screen in canvas units: always 1080 high, as wide as the screen's shape makes it.
// Nodes below it live in pixels of the screen: the canvas's own node carries the scale.
class Canvas : public Component {
public:
    int order = 0;              // a higher one lies above
    Ref<Camera> worldCamera;    // kept for who asks; the canvas never needs it
    FIELDS(order)

    void OnEnabled() override;
    void OnDisabled() override;

    static void UpdateAll();     // all layouts, now
    static float PixelsPerUnit();  // of every canvas
};

// Fades, switches off and makes untouchable everything below it. Multiplies down the tree.
class Group : public Component {
public:
    float alpha = 1;
    bool interactable = true;   // widgets below take taps
    bool catchesPointer = true; // anything below is there for the pointer at all
    bool ignoresParents = false;
    FIELDS(alpha, interactable, catchesPointer, ignoresParents)
};

}  // namespace quenrel

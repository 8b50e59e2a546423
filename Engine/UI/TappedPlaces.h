#pragma once

#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Base/Ref.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// What is answered below it can't always be taken back. So a tap there only counts after a pause at its place.
class Deliberate : public Component {};

// Where widgets were tapped a moment ago. Children tap again and again, and a new screen is there before they see it:
// a tap at the same place is still meant for the widget that took the first, if it comes within 0.6 s of that tap or
// 0.35 s of the last. So drumming leads nowhere, and a steady hand goes on.
class TappedPlaces {
public:
    static bool IsSame(Vec2 pixel, Vec2 other);

    void Add(Vec2 pixel, const Ref<Node>& widget);  // which may have gone by its tap
    void TappedAgain(Vec2 pixel);                   // whoever gets it, or nobody
    void Forget(Vec2 pixel);
    void ForgetAll() { _places.clear(); }
    // Whether a tap here now is for this widget.
    bool IsMeant(Vec2 pixel, const Node& widget) const;

private:
    struct Place {
        Vec2 pixel;
        Ref<Node> widget;
        double taken, last;  // when the widget took a tap, and when anybody got one here
    };
    std::vector<Place> _places;
};

}  // namespace quenrel

#pragma once

#include <vector>

#include "Engine/Base/Math.h"
#include "Engine/Base/Ref.h"
#include "Engine/Scene/Node.h"

namespace quenrel {

// Where widgets were tapped a moment ago. Children tap again and again, and a new screen is there before they see it:
// all taps that follow each other at one place are meant for the widget that took the first.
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
        double time;  // of the last tap
    };
    std::vector<Place> _places;
};

}  // namespace quenrel

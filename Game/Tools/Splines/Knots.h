// What the spline tools do with all knots at once.
#pragma once

#include "Game/GuidedDrawing/Hints/SplineContainer.h"

namespace quenrel {

using SplineContainers = std::vector<Ref<SplineContainer>>;

inline std::vector<Knot> GetSplineKnots(const Spline& spline) { return {spline.Knots().begin(), spline.Knots().end()}; }

// Of every spline of those that still exist, in order.
inline std::vector<Knot> GatherKnots(const SplineContainers& containers) {
    // GetSplineKnots and this one copy the knots as they stand in their containers; no node's
    // transform is applied.
    std::vector<Knot> knots;
    for (const Ref<SplineContainer>& container : containers) {
        if (!container) continue;
        for (const Spline& spline : container->splines) std::ranges::copy(spline.Knots(), std::back_inserter(knots));
    }
    return knots;
}

// A spline is rebuilt from a changed copy of its knots and keeps whether it is closed. The change
// gets the knot by reference, and what it returns is ignored.
template <class Change>
void ChangeKnots(std::vector<Spline>& splines, Change change) {
    for (Spline& spline : splines) {
        std::vector<Knot> knots = GetSplineKnots(spline);
        std::ranges::for_each(knots, change);
        spline = Spline(std::move(knots), spline.IsClosed());
    }
}

inline void TransformKnots(std::vector<Spline>& splines, const Mat4& by) {
    ChangeKnots(splines, [&](Knot& knot) {
        // A tangent is an offset from its knot, so it turns and scales but must not be moved.
        knot = {by.Point(knot.position), by.Direction(knot.tangentIn), by.Direction(knot.tangentOut)};
    });
}

}  // namespace quenrel

// Joins the knots of several containers into one closed spline, on a new child "CombinedSpline".
#pragma once

#include "Game/Tools/Splines/Knots.h"

namespace quenrel {

class SplineMatcher : public Component {
public:
    SplineContainers splineContainers;

    void CreateCombinedSpline();
};

}  // namespace quenrel

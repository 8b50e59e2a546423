// The curves of one step, in the space of their node.
#pragma once

#include <vector>

#include "Engine/Scene/Component.h"
#include "Engine/Spline/Spline.h"

namespace quenrel {

class SplineContainer : public Component {
public:
    std::vector<Spline> splines;
};

}  // namespace quenrel

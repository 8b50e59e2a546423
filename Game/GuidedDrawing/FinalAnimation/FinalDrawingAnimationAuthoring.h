#pragma once

#include <vector>

#include "Engine/Scene/Component.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"

namespace quenrel {

// How a drawing comes alive, as its file says it. It sits on the root of the drawing, in whose space the pivots are.
class FinalDrawingAnimationAuthoring : public Component {
public:
    std::vector<FinalDrawingAnimationPartPlan> Parts;
};

}  // namespace quenrel

/*
 * Declares the resolver that reads a plan from the authoring component in a session's node tree.
 */
#pragma once

#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"

namespace quenrel {

class FinalDrawingAnimationPlanResolver : public IFinalDrawingAnimationPlanResolver {
public:
    std::optional<FinalDrawingAnimationPlan> Resolve(GuidedDrawingSession* session) override;
};

}  // namespace quenrel

/*
 * Declares a resolver that may find no plan, so callers must check the optional.
 */
#pragma once

#include "Game/SoloDrawing/IFinalDrawingAnimation.h"

namespace quenrel {

class FinalDrawingAnimationPlanResolver : public IFinalDrawingAnimationPlanResolver {
public:
    std::optional<FinalDrawingAnimationPlan> Resolve(GuidedDrawingSession* session) override;
};

}  // namespace quenrel

#pragma once

#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"

namespace quenrel {

// Hangs the strokes of a finished drawing on a rig with a node for each moving part, and lets that move until Stop.
class FinalDrawingAnimationPlaybackService : public IFinalDrawingAnimationPlaybackService {
public:
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> TryStart(DrawnStepsContainer* drawnStepsContainer,
                                                                   const FinalDrawingAnimationPlan* plan) override;
};

}  // namespace quenrel

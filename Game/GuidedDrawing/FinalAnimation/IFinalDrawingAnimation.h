#pragma once

#include <memory>
#include <optional>

#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"

namespace quenrel {

class DrawnStepsContainer;
class GuidedDrawingSession;

class IFinalDrawingAnimationPlanResolver {
public:
    virtual ~IFinalDrawingAnimationPlanResolver() = default;
    // How this drawing comes alive; none when it doesn't.
    virtual std::optional<FinalDrawingAnimationPlan> Resolve(GuidedDrawingSession* session) = 0;
};

class IFinalDrawingAnimationPlaybackHandle {
public:
    virtual ~IFinalDrawingAnimationPlaybackHandle() = default;
    virtual void Stop() = 0;  // and puts every stroke back where it was
};

class IFinalDrawingAnimationPlaybackService {
public:
    virtual ~IFinalDrawingAnimationPlaybackService() = default;
    virtual std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> TryStart(DrawnStepsContainer* container,
                                                                           const FinalDrawingAnimationPlan* plan) = 0;
};

}  // namespace quenrel

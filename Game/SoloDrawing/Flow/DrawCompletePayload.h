#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Base/Ref.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/SoloDrawing/Flow/DrawStartContext.h"

namespace quenrel {

class DrawnLine;
class DrawnStepsContainer;

// A finished drawing and how it went.
struct DrawCompletePayload {
    std::vector<std::shared_ptr<DrawnLine>> Lines;
    DrawStartContext Context;
    double DrawingDuration = 0;  // seconds
    float Accuracy = 0;          // 0..1
    Ref<quenrel::DrawnStepsContainer> DrawnStepsContainer;
    std::optional<FinalDrawingAnimationPlan> FinalAnimationPlan;
    float CameraSize = 0;  // as it was when the drawing began
};

}  // namespace quenrel

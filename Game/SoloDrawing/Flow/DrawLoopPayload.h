// A drawing that is ready to be drawn. Whoever holds this owns what is in it, and lets go of it in the same way.
#pragma once

#include <optional>

#include "Engine/Base/Ref.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"
#include "Game/SoloDrawing/Flow/DrawStartContext.h"

namespace quenrel {

class Camera;
class CameraController;
class DrawHUD;
class DrawnStepsContainer;
class GuidedDrawingSession;
class IInitializableLineDrawer;
class InputRouter;

struct DrawLoopPayload {
    DrawStartContext Context;
    Ref<quenrel::Camera> Camera;
    Ref<quenrel::CameraController> CameraController;
    Ref<quenrel::InputRouter> InputRouter;
    IInitializableLineDrawer* LineDrawer = nullptr;  // of the game scene, as long as that stays
    Ref<GuidedDrawingSession> GuidedDrawing;
    Ref<quenrel::DrawnStepsContainer> DrawnStepsContainer;
    Ref<DrawHUD> Hud;
    std::optional<FinalDrawingAnimationPlan> FinalAnimationPlan;
    Vec3 InitialCameraPosition;
    float InitialCameraSize = 0;
    double StartTime = 0;  // of Time::RealNow
};

}  // namespace quenrel

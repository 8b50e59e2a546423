// All that one draws with, alone or in a match. EaselBuilder sets it up; the payloads of the loop states extend it.
// Whoever holds it owns what is in it, until it is handed on or released.
#pragma once

#include <optional>

#include "Engine/Base/Ref.h"
#include "Game/GuidedDrawing/FinalAnimation/FinalDrawingAnimationPlan.h"

namespace quenrel {

class Camera;
class CameraController;
class DrawnStepsContainer;
class GuidedDrawingSession;
class IDrawingFactory;
class ILineDrawer;
class InputRouter;

struct Easel {
    bool Neon = false;
    Ref<quenrel::Camera> Camera;
    Ref<quenrel::CameraController> CameraController;  // a camera may have none
    Vec3 InitialCameraPosition;
    float InitialCameraSize = 0;
    Ref<quenrel::InputRouter> InputRouter;
    ILineDrawer* LineDrawer = nullptr;  // of the game scene, as long as that stays
    Ref<GuidedDrawingSession> GuidedDrawing;
    Ref<quenrel::DrawnStepsContainer> DrawnStepsContainer;
    std::optional<FinalDrawingAnimationPlan> FinalAnimationPlan;
    double StartTime = 0;  // of Time::RealNow

    bool IsAnythingDrawn() const;
    bool IsBrushDropdownAllowed() const;  // neon and pixels have one brush only
    double SecondsSinceStart() const;

    void Start();                      // the first step shows; the player draws and moves the view
    void Stop();                       // no more strokes; those still coming up are whole at once
    void GlideBack(float cameraSize);  // to where the camera first stood
    // Gives up the session, also of an easel that is only half set up. Strokes, drawer and camera stay in the scene
    // until that goes.
    void Release(IDrawingFactory& drawingFactory);
};

}  // namespace quenrel

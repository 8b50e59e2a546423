/*
 * Fills an easel in two steps, around the drawer and session that the caller brings. Begin finds
 * the camera and makes the router, which the drawer needs; Finish ties drawer, session and strokes
 * together and prepares the session. Nothing is started here: the camera controls stay off until
 * Easel::Start.
 */
#include "Game/SoloDrawing/Easel/EaselBuilder.h"

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Effects/PostProcessManager.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

bool EaselBuilder::Begin(Easel& easel, bool neon) const {
    Camera* camera = Camera::Main();
    // Nothing in the easel has been touched yet, so the caller can simply give up.
    if (!camera) return false;
    easel.Neon = neon;
    easel.Camera = camera;
    // Noted before the player can move the view, as GlideBack returns to this position.
    easel.InitialCameraPosition = camera->GetNode().Position();
    easel.InitialCameraSize = camera->orthographicSize;
    if (neon) PostProcessManager::EnableNeonEffects(camera);
    _lineTypeSettingsService->Load();

    easel.InputRouter = _drawingFactory->CreateInputRouter();
    // The router is constructed before the camera controller gets hold of it.
    easel.InputRouter->Construct();
    easel.CameraController = camera->GetNode().Get<CameraController>();
    if (easel.CameraController) {
        easel.CameraController->Construct(easel.InputRouter.Get());
        easel.CameraController->SetEnabled(false);  // until the drawing starts
    }
    return true;
}

void EaselBuilder::Finish(Easel& easel, ILineDrawer& drawer, GuidedDrawingSession& session,
                          const std::string& stepsRootName, bool moderation) const {
    easel.LineDrawer = &drawer;
    easel.GuidedDrawing = session;
    // Made first because the session is given the container when it is constructed.
    easel.DrawnStepsContainer = _drawingFactory->CreateDrawnStepsContainer(stepsRootName);
    session.Construct(&drawer, _hapticsService, _lineTypeSettingsService, easel.DrawnStepsContainer.Get(), moderation);
    // Only after Construct, so the plan is worked out from a session that has its drawer and
    // container.
    easel.FinalAnimationPlan = ResolveFinalAnimationPlanSafe(session);
    session.PrewarmSessionNow();
}

// A drawing that can't come alive is still worth drawing.
std::optional<FinalDrawingAnimationPlan> EaselBuilder::ResolveFinalAnimationPlanSafe(
    GuidedDrawingSession& session) const {
    // Whatever derives from std::exception ends here as a warning and an empty plan, and Finish
    // goes on to prepare the session.
    try {
        return _finalDrawingAnimationPlanResolver->Resolve(&session);
    } catch (const std::exception& error) {
        LogWarning(std::string("[EaselBuilder] Failed to resolve final animation plan: ") + error.what());
        return std::nullopt;
    }
}

}  // namespace quenrel

/*
 * Runs a drawing from its first stroke to its release, on parts that were put in beforehand. Start
 * needs the router and the session to be there, while Stop and Release also cope with a missing
 * router or drawer.
 */
#include "Game/SoloDrawing/Easel/Easel.h"

#include "Engine/Base/Time.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

namespace {
constexpr float kGlideSeconds = 1;
}

bool Easel::IsAnythingDrawn() const { return GuidedDrawing && GuidedDrawing->IsAnythingDrawn(); }

bool Easel::IsBrushDropdownAllowed() const {
    if (Neon || !LineDrawer) return false;
    const auto* widths = dynamic_cast<const IBrushWidthModeProvider*>(LineDrawer);
    // A drawer that says nothing about its width mode counts as one with free widths.
    return !widths || widths->WidthMode() == BrushWidthMode::ContinuousWorld;
}

double Easel::SecondsSinceStart() const { return Time::RealNow() - StartTime; }

void Easel::Start() {
    InputRouter->StartInput();
    if (CameraController) CameraController->SetEnabled(true);
    StartTime = Time::RealNow();
    GuidedDrawing->BeginSession();
}

void Easel::Stop() {
    if (InputRouter) InputRouter->StopInput();
    if (LineDrawer) LineDrawer->Deactivate();
}

void Easel::GlideBack(float cameraSize) {
    if (!CameraController) return;
    CameraController->maxZoom = std::max(CameraController->maxZoom, cameraSize);  // that limit is for the player
    CameraController->MoveToPosition(InitialCameraPosition, cameraSize, kGlideSeconds);
}

void Easel::Release(IDrawingFactory& drawingFactory) {
    // The pointer is cleared as the drawer is switched off, so a later Stop or Release doesn't
    // reach for it again.
    if (LineDrawer) std::exchange(LineDrawer, nullptr)->Deactivate();
    drawingFactory.ReleaseGuidedDrawingSession(GuidedDrawing.Get());
    if (InputRouter) InputRouter->DisposeRouter();
}

}  // namespace quenrel

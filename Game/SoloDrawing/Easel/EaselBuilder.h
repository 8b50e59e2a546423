// Sets an easel up in the scene that is loaded. Between its two steps the caller gets a session and a drawer, which
// differ from one way of drawing to the next:
//
//   if (!_easelBuilder->Begin(easel, neon)) return;
//   drawer->Initialize(easel.InputRouter.Get(), easel.Camera.Get());
//   _easelBuilder->Finish(easel, *drawer, *session, "DrawnStepsRoot", false);
#pragma once

#include <string>

#include "Game/SoloDrawing/Easel/Easel.h"

namespace quenrel {

class IFinalDrawingAnimationPlanResolver;
class IHapticsService;
class ILineTypeSettingsService;

class EaselBuilder {
public:
    EaselBuilder(IDrawingFactory* drawingFactory, IHapticsService* hapticsService,
                 ILineTypeSettingsService* lineTypeSettingsService,
                 IFinalDrawingAnimationPlanResolver* finalDrawingAnimationPlanResolver)
        : _drawingFactory(drawingFactory),
          _hapticsService(hapticsService),
          _lineTypeSettingsService(lineTypeSettingsService),
          _finalDrawingAnimationPlanResolver(finalDrawingAnimationPlanResolver) {}

    // The camera with its pose and its look, and the router. False in a scene without a main camera.
    bool Begin(Easel& easel, bool neon) const;
    // The rest, ready for Start. With moderation, strokes that have nothing to do with the step dissolve.
    void Finish(Easel& easel, ILineDrawer& drawer, GuidedDrawingSession& session, const std::string& stepsRootName,
                bool moderation) const;

private:
    std::optional<FinalDrawingAnimationPlan> ResolveFinalAnimationPlanSafe(GuidedDrawingSession& session) const;

    IDrawingFactory* _drawingFactory;
    IHapticsService* _hapticsService;
    ILineTypeSettingsService* _lineTypeSettingsService;
    IFinalDrawingAnimationPlanResolver* _finalDrawingAnimationPlanResolver;
};

}  // namespace quenrel

// A drawing in progress: takes the strokes from the drawer, files and scores them step by step, and answers the
// player's controls. It sits on the root of a drawing template, with one step host below it for each step.
//
// Construct; PrewarmSessionNow if there is time; BeginSession; then the controls in any order, until DrawCompleted.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Game/GuidedDrawing/Session/CameraFocusManager.h"
#include "Game/GuidedDrawing/Session/StepBrush.h"
#include "Game/GuidedDrawing/Session/StepManager.h"

namespace quenrel {

class DrawnStepsContainer;
class IHapticsService;
class ILineDrawer;
class ILineTypeSettingsService;
struct FinalStrokeData;

class GuidedDrawingSession : public Component {
public:
    std::vector<Ref<SplineStepHostBase>> renderables;  // the steps in order, set by the template

    GuidedDrawingSession();
    ~GuidedDrawingSession() override;

    Event<float> StepProgressUpdated;
    Event<float> DrawingProgressUpdated;
    Event<float, float> StepCoverageErrorUpdated;  // coverage, error
    // The current step's brush, each time it is given to the drawer.
    Event<float> LineWidthUpdated;
    Event<Color> LineColorUpdated;
    Event<LineDrawnType> BrushLineTypeUpdated;
    Event<int> StepCompleted;  // how many are completed now
    Event<int> UndoPerformed;
    Event<> OnRemoveLineAnimated;  // for every stroke that dissolves
    // All strokes, the accuracy (the mean of the steps' coverages), and the steps in order.
    Event<const std::vector<std::shared_ptr<DrawnLine>>&, float, const std::vector<Step*>&> DrawCompleted;

    // With moderation, strokes that have nothing to do with the step dissolve.
    void Construct(ILineDrawer* lineDrawer, IHapticsService* hapticsService,
                   ILineTypeSettingsService* lineTypeSettingsService, DrawnStepsContainer* drawnStepsContainer,
                   bool moderation);
    void PrewarmSessionNow();
    void BeginSession();

    quenrel::StepManager* StepManager() const { return _stepManager.get(); }  // none before Construct
    bool IsSessionStarted() const { return _begun; }
    bool CanNavigateSteps() const { return CurrentStep() != nullptr; }
    bool IsAnythingDrawn() const;  // counts the stroke that is being drawn

    void TryMoveToNextStep();  // only from a step with a stroke; past the last one the drawing is complete
    bool UndoLastDrawnLine();  // whether a stroke was taken away
    void UpdateLineWidth(float value);
    void UpdateLineColor(Color color);
    // For the current step; while a stroke is being drawn, from the next one on.
    void UpdateBrushForStepDrawing(LineDrawnType lineType);
    void ClearBrushOverrideForCurrentStep();

    // Brings back what this player had drawn in a room before the connection was lost.
    void RestoreRealtimeFinalStrokes(const std::vector<FinalStrokeData>& strokes, int localActorNumber);

    void OnLateUpdate() override;

private:
    Step* CurrentStep() const { return _begun ? _stepManager->CurrentStep() : nullptr; }
    void BeginStep();
    Routine PrewarmNextStep();
    void FinishStroke();
    void CompleteDrawing();

    void OnLineDrawn(const std::shared_ptr<DrawnLine>& drawnLine);
    void StampTimes(DrawnLine& line);
    void FileLine(Step& step, LineData stroke);
    Node* GetStepRoot(int stepIndex) const;
    void ChooseBrush(LineDrawnType lineType);
    void ResetLineDrawerSettings();  // gives the current step's brush to the drawer, and says so

    ILineDrawer* _lineDrawer = nullptr;
    ILineTypeSettingsService* _lineTypeSettingsService = nullptr;
    Ref<DrawnStepsContainer> _drawnStepsContainer;
    bool _moderation = false;
    std::optional<CameraFocusManager> _cameraFocusManager;
    std::optional<StepBrush> _brush;
    std::unique_ptr<ReferenceCache> _referenceCache;
    std::unique_ptr<HintSimilarityRouter> _similarityRouter;
    std::unique_ptr<quenrel::StepManager> _stepManager;

    bool _begun = false;
    bool _isTakingBack = false;  // the stroke that is being drawn: however bad it was, it takes no other along
    double _sessionStart = 0;    // by the real clock
    int64_t _lastFinishMs = 0;   // when the last stroke ended, since the start
    RoutineHandle _prewarm;
};

}  // namespace quenrel

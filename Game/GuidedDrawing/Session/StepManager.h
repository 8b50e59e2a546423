// Walks through the steps of a drawing: shows each one's hint, scores its strokes after every change, goes on and back.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "Engine/Base/Event.h"
#include "Game/GuidedDrawing/Session/Step.h"

namespace quenrel {

class HintSimilarityRouter;
class ReferenceCache;

class StepManager {
public:
    // With needCheckCorrect, a step whose strokes are nearly all off the mark is cleared by itself.
    StepManager(std::vector<Ref<SplineStepHostBase>> stepHosts, bool needCheckCorrect, ReferenceCache* refCache,
                HintSimilarityRouter* similarityRouter);
    ~StepManager();

    Event<float> StepProgressUpdated;              // 0..1, of the current step
    Event<float> DrawingProgressUpdated;           // 0..1 from the first step to the last, beyond 1 past that
    Event<float, float> StepCoverageErrorUpdated;  // each 0..1
    Event<> OnRemoveLineAnimated;                  // for every stroke that was cleared

    Step* CurrentStep() const { return _currentStep.get(); }
    int CurrentStepIndex() const { return _currentStepIndex; }
    int StepCount() const { return static_cast<int>(_completedSteps.size()); }  // completed ones
    int TotalSteps() const { return static_cast<int>(_stepHosts.size()); }
    bool HasLines() const { return StepCount() > 0 || (_currentStep && !_currentStep->Lines.empty()); }
    bool IsLastStep() const { return TotalSteps() == _currentStepIndex + 1; }
    std::vector<Step*> GetCompletedSteps() const;  // the first one first
    // Where it is and what comes next, also before the first step begins. None past the last one.
    SplineStepHostBase* PeekStepHost() const { return HostAt(_currentStepIndex); }
    SplineStepHostBase* PeekNextStepHost() const { return HostAt(_currentStepIndex + 1); }

    void StartRendering();
    void UpdateStepProgress();  // after a stroke was added
    void MoveToNextStep();
    void FinalizeCurrentStep();
    // Takes the last stroke away, or goes back a step when there is none; true for a stroke.
    bool UndoLastDrawnLine();
    // Replaces all strokes there are.
    void RestoreStepsFromLineData(const std::map<int, std::vector<LineData>>& linesByStep, int targetCurrentStepIndex);

private:
    enum class AutoClear { No, Yes };

    SplineStepHostBase* HostAt(int index) const;
    void CreateStep(int index);
    void RenderCurrentStep();
    void CompleteCurrentStep();
    void RevertToPreviousStep();
    void WatchReference(bool watch);
    void OnReferenceChanged();
    void RecalculateCurrentStep(AutoClear autoClear);
    void ClearCurrentStepLinesByError();
    void ReportDrawingProgress();

    std::vector<Ref<SplineStepHostBase>> _stepHosts;
    std::vector<std::unique_ptr<Step>> _completedSteps;
    std::unique_ptr<Step> _currentStep;
    int _currentStepIndex = 0;
    bool _needCheckCorrect;
    ReferenceCache* _refCache;
    HintSimilarityRouter* _similarityRouter;
};

}  // namespace quenrel

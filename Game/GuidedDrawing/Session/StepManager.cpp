/*
 * Leads a drawing through its steps: one current step takes the strokes, finished ones wait in
 * _completedSteps, and _currentStepIndex tells where the drawing stands. Going on scores and files
 * the current step before the next is made; undo on an empty step brings the last one back. Beyond
 * the last step there is no current step, which is why many methods check for it. The reference of
 * the current step is watched, so that watch has to end before the step is replaced or moved away.
 */
#include "Game/GuidedDrawing/Session/StepManager.h"

#include "Engine/Base/Log.h"
#include "Game/GuidedDrawing/Scoring/HintSimilarityRouter.h"

namespace quenrel {

namespace {
constexpr float kMostError = 0.8f;  // beyond this a moderated step is cleared
}

StepManager::StepManager(std::vector<Ref<SplineStepHostBase>> stepHosts, bool needCheckCorrect,
                         ReferenceCache* refCache, HintSimilarityRouter* similarityRouter)
    : _stepHosts(std::move(stepHosts)),
      _needCheckCorrect(needCheckCorrect),
      _refCache(refCache),
      _similarityRouter(similarityRouter) {}

// The source may outlive this object and must not call back into it.
StepManager::~StepManager() { WatchReference(false); }

std::vector<Step*> StepManager::GetCompletedSteps() const {
    std::vector<Step*> steps;
    for (const auto& step : _completedSteps) steps.push_back(step.get());
    return steps;
}

SplineStepHostBase* StepManager::HostAt(int index) const {
    // Past the end gives null, but a negative index is not caught.
    return index < TotalSteps() ? _stepHosts[static_cast<size_t>(index)].Get() : nullptr;
}

void StepManager::StartRendering() {
    _currentStepIndex = 0;
    ReportDrawingProgress();
    CreateStep(0);
    RenderCurrentStep();
}

// --- steps come and go ----------------------------------------------------------------------------------------------

void StepManager::CreateStep(int index) {
    // This finds the source through _currentStep, so it has to come before the reset.
    WatchReference(false);
    _currentStepIndex = index;
    _currentStep.reset();
    // The index has moved on by now, but no step exists and no scores are raised.
    if (index >= TotalSteps()) return;
    _currentStep = std::make_unique<Step>(HostAt(index), index);
    StepProgressUpdated.Raise(0);
    StepCoverageErrorUpdated.Raise(0, 0);
}

void StepManager::RenderCurrentStep() {
    if (!_currentStep || !_currentStep->StepHost) return;
    _currentStep->StepHost->Render(_currentStep->BaseSortingOrder);
    WatchReference(true);
}

void StepManager::MoveToNextStep() {
    if (!_currentStep) return;
    CompleteCurrentStep();
    // CompleteCurrentStep has already counted the index up, so this is the following step.
    CreateStep(_currentStepIndex);
    RenderCurrentStep();
}

void StepManager::FinalizeCurrentStep() {
    if (_currentStep) CompleteCurrentStep();
}

// Needs a current step; the callers check. Unwatching, scoring and hiding all use it and so come
// before the move, which leaves _currentStep null.
void StepManager::CompleteCurrentStep() {
    WatchReference(false);
    _currentStep->CalculateSimilarity(_similarityRouter->GetCalculator(_currentStep->ReferenceSource()));
    if (_currentStep->StepHost) _currentStep->StepHost->Hide();
    _completedSteps.push_back(std::move(_currentStep));
    ++_currentStepIndex;
    ReportDrawingProgress();
}

// True only when a stroke was taken away. Going back to the previous step gives false, even though
// the current step is then another one.
bool StepManager::UndoLastDrawnLine() {
    if (!_currentStep) {
        LogError("There is no current step to cancel.");
        return false;
    }
    if (_currentStep->Lines.empty()) {
        RevertToPreviousStep();
        return false;
    }
    _currentStep->TakeAwayLast();
    RecalculateCurrentStep(AutoClear::Yes);
    return true;
}

void StepManager::RevertToPreviousStep() {
    if (_completedSteps.empty()) {
        LogInfo("There are no previous steps to go back to.");
        return;
    }
    // Has to happen while _currentStep is still the step being left; after the assignment below
    // its source could no longer be reached.
    WatchReference(false);
    if (_currentStep->StepHost) _currentStep->StepHost->Hide();
    // The step that is left is destroyed here, together with its list of deleted strokes.
    _currentStep = std::move(_completedSteps.back());
    _completedSteps.pop_back();
    --_currentStepIndex;
    RenderCurrentStep();
    _currentStep->ShowLines();
    RecalculateCurrentStep(AutoClear::Yes);
}

void StepManager::RestoreStepsFromLineData(const std::map<int, std::vector<LineData>>& linesByStep,
                                           int targetCurrentStepIndex) {
    if (_currentStep) {
        if (_currentStep->StepHost) _currentStep->StepHost->Hide();
        _currentStep->EraseLines();
    }
    for (const auto& step : _completedSteps) step->EraseLines();
    _completedSteps.clear();

    // With 5 steps a target of 9 becomes 4 and -1 becomes 0. The inner max keeps the upper bound
    // from falling below 0 when there are no steps.
    const int target = std::clamp(targetCurrentStepIndex, 0, std::max(TotalSteps() - 1, 0));
    // All shapes are worked out side by side; the scores below wait for them.
    for (int i = 0; i <= target; ++i) {
        if (SplineStepHostBase* host = HostAt(i)) host->Prewarm();
    }
    for (int i = 0; i <= target; ++i) {
        // At i = 0 the current step is still the one from before the restore, so it is not filed
        // and CreateStep drops it. With a target of 2, steps 0 and 1 end up completed and 2 is
        // current.
        if (_currentStep && i > 0) _completedSteps.push_back(std::move(_currentStep));
        CreateStep(i);
        if (!_currentStep) return;
        // The list is copied, but its entries share their DrawnLine objects with the map.
        if (const auto lines = linesByStep.find(i); lines != linesByStep.end()) _currentStep->Lines = lines->second;
        _currentStep->ShowLines();
        _currentStep->CalculateSimilarity(_similarityRouter->GetCalculator(_currentStep->ReferenceSource()));
    }
    // Only the target step has its hint rendered and its reference watched; the earlier ones just
    // show their strokes.
    RenderCurrentStep();
    RecalculateCurrentStep(AutoClear::Yes);
    ReportDrawingProgress();
}

// --- scores ---------------------------------------------------------------------------------------------------------

void StepManager::UpdateStepProgress() { RecalculateCurrentStep(AutoClear::Yes); }

void StepManager::WatchReference(bool watch) {
    IHintReferenceSource* source = _currentStep ? _currentStep->ReferenceSource() : nullptr;
    if (!source) return;
    // Unsubscribing first keeps it at one subscription when a step is watched twice in a row.
    source->ReferenceChanged.Unsubscribe(this, &StepManager::OnReferenceChanged);
    if (!watch) return;
    source->ReferenceChanged.Subscribe(this, &StepManager::OnReferenceChanged);
    // A reference that is ready already is built at once; otherwise OnReferenceChanged does it
    // later.
    if (source->IsReferenceReady()) _refCache->EnsureBuilt(source);
}

// A shape takes a moment to be ready. What was drawn meanwhile is scored now.
void StepManager::OnReferenceChanged() {
    IHintReferenceSource* source = _currentStep ? _currentStep->ReferenceSource() : nullptr;
    if (!source || !source->IsReferenceReady()) return;
    _refCache->EnsureBuilt(source);
    // A reference that arrives late changes the scores but clears no strokes. Clearing waits for
    // the next recalculation that allows it.
    if (!_currentStep->Lines.empty()) RecalculateCurrentStep(AutoClear::No);
}

void StepManager::RecalculateCurrentStep(AutoClear autoClear) {
    if (!_currentStep) return;
    Step& step = *_currentStep;
    step.CalculateSimilarity(_similarityRouter->GetCalculator(step.ReferenceSource()));
    // An error of exactly 0.8 is let through, 0.81 clears. It happens before the events, so
    // listeners get the zeros of the emptied step.
    if (autoClear == AutoClear::Yes && _needCheckCorrect && step.Error > kMostError) ClearCurrentStepLinesByError();
    StepProgressUpdated.Raise(Clamp01(step.Similarity));
    StepCoverageErrorUpdated.Raise(step.Coverage, step.Error);
}

void StepManager::ClearCurrentStepLinesByError() {
    // The strokes are taken out first, so the step is already empty with zero scores when
    // OnRemoveLineAnimated is raised for each of them.
    std::vector<LineData> lines = std::move(_currentStep->Lines);
    _currentStep->Lines.clear();
    _currentStep->ResetSimilarity();
    for (LineData& line : lines) {
        _currentStep->Dissolve(std::move(line), DeletionReason::AutoClearByError);
        OnRemoveLineAnimated.Raise();
    }
}

void StepManager::ReportDrawingProgress() {
    const int last = TotalSteps() - 1;
    // With 5 steps, index 2 gives 2 / 4 = 0.5. One step or none reports 1 from the start, which
    // also avoids dividing by zero.
    DrawingProgressUpdated.Raise(last < 1 ? 1 : static_cast<float>(_currentStepIndex) / static_cast<float>(last));
}

}  // namespace quenrel

/*
 * Runs a drawing from its first step to its last. A finished stroke comes in through the drawer's
 * event, gets its times and its own settings, and is either filed with the current step and scored
 * or left to dissolve. The controls first end a stroke that is under way, then let the step
 * manager change the step, and afterwards give the step's brush to the drawer and start the step
 * anew. Until the session has begun there is no current step, and the methods that need one do
 * nothing.
 */
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/World.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Effects/MovingInk.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/GuidedDrawing/Scoring/HintSimilarityRouter.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/GuidedDrawing/Session/RestoredLine.h"

namespace quenrel {

namespace {

constexpr int kReferencePointsPerUnit = 15;

// Below zero becomes 0, as for the pause before a stroke that began before the last one ended. The
// upper limit is reached after almost 25 days.
int ToInt(int64_t milliseconds) {
    return static_cast<int>(std::clamp<int64_t>(milliseconds, 0, std::numeric_limits<int>::max()));
}

}  // namespace

GuidedDrawingSession::GuidedDrawingSession() = default;
// Defined here because destroying the unique_ptr members needs complete types, and
// HintSimilarityRouter.h is included here but not by the session's own header.
GuidedDrawingSession::~GuidedDrawingSession() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void GuidedDrawingSession::Construct(ILineDrawer* lineDrawer, IHapticsService* hapticsService,
                                     ILineTypeSettingsService* lineTypeSettingsService,
                                     DrawnStepsContainer* drawnStepsContainer, bool moderation) {
    _lineDrawer = lineDrawer;
    _lineTypeSettingsService = lineTypeSettingsService;
    _brush.emplace(lineDrawer, lineTypeSettingsService);
    _drawnStepsContainer = drawnStepsContainer;
    _moderation = moderation;
    _cameraFocusManager.emplace(Camera::Main());
    // Picks up step nodes that already hang below the container, so that they are used again and
    // not made twice.
    if (drawnStepsContainer) drawnStepsContainer->RebuildFromHierarchy();
    // Must happen before the step manager gets the list: a step's index is its place among the
    // hosts that are left.
    std::erase_if(renderables, [](const Ref<SplineStepHostBase>& host) { return !host; });
    // The router and the step manager are given plain pointers to the cache. It is declared before
    // them in the class, so it is destroyed after them.
    _referenceCache = std::make_unique<ReferenceCache>(kReferencePointsPerUnit);
    _similarityRouter = std::make_unique<HintSimilarityRouter>(_referenceCache.get(), hapticsService);
    _stepManager =
        std::make_unique<quenrel::StepManager>(renderables, moderation, _referenceCache.get(), _similarityRouter.get());
    // The drawer stays off until BeginSession, as nothing listens for its strokes before that.
    if (_lineDrawer) _lineDrawer->Deactivate();
}

// Needs Construct to have run, since the step manager is used unchecked.
void GuidedDrawingSession::PrewarmSessionNow() {
    for (SplineStepHostBase* host : {_stepManager->PeekStepHost(), _stepManager->PeekNextStepHost()}) {
        if (host) host->Prewarm();
    }
}

void GuidedDrawingSession::BeginSession() {
    if (_begun) return;
    // Set before the rest, because CurrentStep gives null until then, and the calls below would
    // find no step to set up.
    _begun = true;
    _stepManager->StartRendering();
    ResetLineDrawerSettings();
    if (_lineDrawer) {
        _lineDrawer->Activate();
        _lineDrawer->LineDrawn.Subscribe(this, &GuidedDrawingSession::OnLineDrawn);
    }
    // Stroke times are counted from here; see StampTimes.
    _sessionStart = Time::RealNow();
    _stepManager->StepProgressUpdated.Subscribe(this, [this](float progress) { StepProgressUpdated.Raise(progress); });
    _stepManager->DrawingProgressUpdated.Subscribe(this,
                                                   [this](float progress) { DrawingProgressUpdated.Raise(progress); });
    _stepManager->StepCoverageErrorUpdated.Subscribe(
        this, [this](float coverage, float error) { StepCoverageErrorUpdated.Raise(coverage, error); });
    _stepManager->OnRemoveLineAnimated.Subscribe(this, [this] { OnRemoveLineAnimated.Raise(); });
    BeginStep();
}

// The hint comes into view, and the next one is made ready meanwhile.
void GuidedDrawingSession::BeginStep() {
    if (const Step* step = CurrentStep()) _cameraFocusManager->MoveCameraToHint(step->StepHost.Get());
    // Steps can change faster than frames pass. Without this, the routine of the step just left
    // would still run beside the new one.
    StopRoutine(_prewarm);
    if (IsActive()) _prewarm = StartRoutine(PrewarmNextStep());
}

Routine GuidedDrawingSession::PrewarmNextStep() {
    // Puts the work off to the next frame, so that it does not add to the one in which the step
    // changes.
    co_await NextFrame{};
    if (SplineStepHostBase* next = _stepManager->PeekNextStepHost()) next->Prewarm();
}

// Late, so that the router has ended a stroke in a resized window before the camera's move would cancel it.
void GuidedDrawingSession::OnLateUpdate() {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost) return;
    // Written each frame, so the flag also goes back by itself when the stroke ends or is given
    // up.
    step->StepHost->isCalm = _brush->IsDrawing();
    if (_brush->ChoosePending(*step)) ResetLineDrawerSettings();  // nobody tells of a stroke that was given up
    _cameraFocusManager->KeepInView(step->StepHost.Get());
}

// --- strokes --------------------------------------------------------------------------------------------------------

void GuidedDrawingSession::OnLineDrawn(const std::shared_ptr<DrawnLine>& drawnLine) {
    if (!drawnLine) return LogError("[GuidedDrawingSession] The drawn stroke has no line.");
    Step* step = CurrentStep();
    if (!step || !step->StepHost) return LogError("CurrentStep or StepHost is null.");
    StampTimes(*drawnLine);
    // The settings are taken before ChoosePending below, so that a brush chosen during this stroke
    // applies to the next one and not to this.
    LineData stroke{drawnLine, _brush->SettingsFor(*step), step->StepIndex};
    stroke.LineSettings->lineColor = drawnLine->Color();  // another finger may have chosen the next one's meanwhile
    // A stroke that is being undone skips moderation. It has to be filed for the undo to find it;
    // if it dissolved here, the undo would take away the stroke before it.
    if (_isTakingBack || _similarityRouter->ValidateModeration(*drawnLine, step->ReferenceSource(), _moderation)) {
        FileLine(*step, std::move(stroke));
    } else {
        step->Dissolve(std::move(stroke), DeletionReason::ModerationRejected);
        OnRemoveLineAnimated.Raise();
    }
    if (_brush->ChoosePending(*step)) ResetLineDrawerSettings();
}

// The drawer reports a stroke at its end, so its start is reckoned back from its duration. A
// stroke of 400 ms that ends at 3017 starts at 2617; if the last one ended at 2017, the pause
// before it was 600.
void GuidedDrawingSession::StampTimes(DrawnLine& line) {
    const auto now = static_cast<int64_t>((Time::RealNow() - _sessionStart) * 1000);
    // A duration longer than the session so far would give a start below zero.
    const int64_t start = std::max<int64_t>(now - line.DurationMs, 0);
    line.PauseBeforeMs = ToInt(start - _lastFinishMs);
    line.StartMs = ToInt(start);
    line.EndMs = ToInt(now);
    _lastFinishMs = now;
}

void GuidedDrawingSession::FileLine(Step& step, LineData stroke) {
    // The reference stays good after the move into step.Lines, which moves only the pointer to the
    // line.
    DrawnLine& line = *stroke.DrawnLine;
    // Cells stay in their grid; everything else hangs below its step from now on.
    if (line.Source() != DrawnLine::SourceType::TileGrid && line.SceneObject()) {
        if (Node* root = GetStepRoot(step.StepIndex)) line.SceneObject()->SetParent(root);
    }
    // What rests here rests in replays too, though their lines are a little shorter and would leave more room.
    if (!line.TryGetSceneComponent<MovingInk>()) stroke.LineSettings->animationType = {};
    // A room may have made plain ink of it.
    if (const auto* ink = line.TryGetSceneComponent<LineMeshRenderer>(); ink && !ink->IsStampMode()) {
        LineDrawnType& brush = stroke.LineSettings->lineType;
        if (LineDrawnTypeUtility::IsStamp(brush)) brush = line.LineType();
    }
    step.Lines.push_back(std::move(stroke));
    line.SetSortingLayerName(step.SortingLayerName());
    // Counted after the line was added: with a base of 100 the first stroke gets 101 and the
    // second 102, so later strokes lie on top.
    line.SetSortingOrder(step.BaseSortingOrder + static_cast<int>(step.Lines.size()));
    _brush->GiveToDrawer(step);
    // A stroke that is being taken back is removed right after this. Scoring it first could raise
    // the error so far that a moderated step is cleared with its other strokes.
    if (!_isTakingBack) _stepManager->UpdateStepProgress();
}

// Makes the node if there is none yet. Without a container it gives null, and a filed stroke then
// keeps its old parent.
Node* GuidedDrawingSession::GetStepRoot(int stepIndex) const {
    if (_drawnStepsContainer) return _drawnStepsContainer->GetOrCreateStepRoot(stepIndex);
    LogError("[GuidedDrawingSession] DrawnStepsContainer was not provided.");
    return nullptr;
}

// --- controls -------------------------------------------------------------------------------------------------------

// A stroke that is still being drawn belongs to the step that it was begun in.
void GuidedDrawingSession::FinishStroke() {
    if (auto* input = World::Current().Find<InputRouter>()) input->FinishStroke();
}

void GuidedDrawingSession::TryMoveToNextStep() {
    if (!_begun) return;
    // Comes before the check for an empty step, so that a first stroke that is still being drawn
    // counts.
    FinishStroke();
    const Step* step = CurrentStep();
    if (step && step->Lines.empty()) return;
    // Without a current step, as in a template with no steps, the drawing is complete at once.
    if (!step || _stepManager->IsLastStep()) return CompleteDrawing();
    _stepManager->MoveToNextStep();
    // After the move, so that what was chosen for the old step's brush is not carried into the new
    // one.
    _brush->Forget();
    GetStepRoot(_stepManager->CurrentStepIndex());  // there for whoever looks for it, strokes or not
    ResetLineDrawerSettings();
    BeginStep();
    // Raised last, when the new step already has its brush, its node and its hint in view.
    StepCompleted.Raise(_stepManager->StepCount());
}

void GuidedDrawingSession::CompleteDrawing() {
    // Has to come before GetCompletedSteps, which would otherwise lack the last step.
    _stepManager->FinalizeCurrentStep();
    const std::vector<Step*> steps = _stepManager->GetCompletedSteps();
    std::vector<std::shared_ptr<DrawnLine>> lines;
    float accuracy = 0;
    for (const Step* step : steps) {
        const auto drawn = step->GetDrawnLines();
        lines.insert(lines.end(), drawn.begin(), drawn.end());
        accuracy += step->Similarity;
    }
    // Each step weighs the same, however many strokes it has: 1, 6/11 and 6/11 give about 0.70.
    // Without steps the accuracy stays 0 and nothing is divided.
    if (!steps.empty()) accuracy /= static_cast<float>(steps.size());
    // Strokes drawn after completion no longer reach the session.
    if (_lineDrawer) _lineDrawer->LineDrawn.UnsubscribeAll(this);
    DrawCompleted.Raise(lines, accuracy, steps);
}

bool GuidedDrawingSession::UndoLastDrawnLine() {
    if (!CurrentStep()) return false;
    // OnLineDrawn runs within FinishStroke and reads this flag, so it must be set before the call
    // and cleared after it.
    _isTakingBack = true;
    FinishStroke();
    _isTakingBack = false;
    const int before = _stepManager->StepCount();
    const bool removed = _stepManager->UndoLastDrawnLine();
    ResetLineDrawerSettings();
    // Undoing on an empty step goes back one step and removes nothing: the count falls from 1 to
    // 0, the hint of that step comes into view again, and the result is false.
    if (_stepManager->StepCount() < before) BeginStep();
    UndoPerformed.Raise(_stepManager->StepCount());
    return removed;
}

void GuidedDrawingSession::UpdateLineWidth(float value) {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost) return;
    // Kept with the step's host, under the brush's width mode, so that ResetLineDrawerSettings
    // later gives the same width back.
    step->StepHost->settings.SetBrushWidth(_brush->WidthMode(), value);
    if (_lineDrawer) _lineDrawer->SetLineWidth(value);
}

void GuidedDrawingSession::UpdateLineColor(Color color) {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost) return;
    step->StepHost->settings.color = color;
    if (_lineDrawer) _lineDrawer->SetLineColor(color);
    LineColorUpdated.Raise(color);
}

void GuidedDrawingSession::UpdateBrushForStepDrawing(LineDrawnType lineType) {
    if (LineDrawnTypeUtility::IsBrushOverride(lineType)) ChooseBrush(lineType);
}

// Fill stands for no choice of one's own. UpdateBrushForStepDrawing turns it away, so it is passed
// on directly here.
void GuidedDrawingSession::ClearBrushOverrideForCurrentStep() { ChooseBrush(LineDrawnType::Fill); }

void GuidedDrawingSession::ChooseBrush(LineDrawnType lineType) {
    const Step* step = CurrentStep();
    // The choice may have to wait for the end of a stroke. The drawer then keeps its settings
    // until ChoosePending succeeds in OnLineDrawn or OnLateUpdate.
    if (step && _brush->Choose(*step, lineType)) ResetLineDrawerSettings();
}

// The events come after the drawer has the brush, and in a fixed order: width, colour, line type.
void GuidedDrawingSession::ResetLineDrawerSettings() {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost || !_lineDrawer) return;
    _brush->GiveToDrawer(*step);
    const HintSettings& settings = step->StepHost->settings;
    LineWidthUpdated.Raise(settings.GetBrushWidth(_brush->WidthMode()));
    LineColorUpdated.Raise(settings.color);
    BrushLineTypeUpdated.Raise(_brush->LineTypeFor(*step));
}

bool GuidedDrawingSession::IsAnythingDrawn() const {
    return _begun && (_stepManager->HasLines() || _brush->IsDrawing());
}

// --- coming back to a room ------------------------------------------------------------------------------------------

void GuidedDrawingSession::RestoreRealtimeFinalStrokes(const std::vector<FinalStrokeData>& strokes,
                                                       int localActorNumber) {
    if (!_stepManager) return;
    // Sorted by step, so that the last key below is the furthest step with a stroke.
    std::map<int, std::vector<LineData>> linesByStep;
    for (const FinalStrokeData& stroke : strokes) {
        // A negative index counts as the first step, so -1 is filed under 0.
        const int stepIndex = std::max(stroke.stepIndex, 0);
        if (stroke.actorNumber != localActorNumber || stepIndex >= std::ssize(renderables)) continue;
        const SplineStepHostBase* host = renderables[static_cast<size_t>(stepIndex)].Get();
        Node* root = host ? GetStepRoot(stepIndex) : nullptr;
        if (!root) continue;
        // A stroke that makes no line, such as one with a single point, is left out and does not
        // count towards the furthest step.
        if (auto line = RestoreLine(stroke, stepIndex, host->settings, root, _lineTypeSettingsService)) {
            linesByStep[stepIndex].push_back(std::move(*line));
        }
    }
    if (linesByStep.empty()) return;
    // Drawing goes on at the furthest step that got a line back: strokes for steps 0 and 1 make
    // step 1 the current one.
    _stepManager->RestoreStepsFromLineData(linesByStep, linesByStep.rbegin()->first);
    ResetLineDrawerSettings();
    BeginStep();
}

}  // namespace quenrel

#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"

#include "Engine/Base/Log.h"
#include "Engine/Base/Time.h"
#include "Engine/Graphics/Camera.h"
#include "Engine/Scene/World.h"
#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Drawers/ILineDrawer.h"
#include "Game/DrawScripts/Effects/MovingInk.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawScripts/Meshes/LineMeshRenderer.h"
#include "Game/DrawScripts/Strokes/DrawnLine.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/GuidedDrawing/Scoring/HintSimilarityRouter.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"

namespace quenrel {

namespace {

constexpr int kReferencePointsPerUnit = 15;

int ToInt(int64_t milliseconds) {
    return static_cast<int>(std::clamp<int64_t>(milliseconds, 0, std::numeric_limits<int>::max()));
}

}  // namespace

GuidedDrawingSession::GuidedDrawingSession() = default;
GuidedDrawingSession::~GuidedDrawingSession() = default;

// --- life -----------------------------------------------------------------------------------------------------------

void GuidedDrawingSession::Construct(ILineDrawer* lineDrawer, IHapticsService* hapticsService,
                                     ILineTypeSettingsService* lineTypeSettingsService,
                                     DrawnStepsContainer* drawnStepsContainer, bool moderation) {
    _lineDrawer = lineDrawer;
    _lineTypeSettingsService = lineTypeSettingsService;
    _drawnStepsContainer = drawnStepsContainer;
    _moderation = moderation;
    _cameraFocusManager.emplace(Camera::Main());
    if (drawnStepsContainer) drawnStepsContainer->RebuildFromHierarchy();
    std::erase_if(renderables, [](const Ref<SplineStepHostBase>& host) { return !host; });
    _referenceCache = std::make_unique<ReferenceCache>(kReferencePointsPerUnit);
    _similarityRouter = std::make_unique<HintSimilarityRouter>(_referenceCache.get(), hapticsService);
    _stepManager =
        std::make_unique<quenrel::StepManager>(renderables, moderation, _referenceCache.get(), _similarityRouter.get());
    if (_lineDrawer) _lineDrawer->Deactivate();
}

void GuidedDrawingSession::PrewarmSessionNow() {
    for (SplineStepHostBase* host : {_stepManager->PeekStepHost(), _stepManager->PeekNextStepHost()}) {
        if (host) host->Prewarm();
    }
}

void GuidedDrawingSession::BeginSession() {
    if (_begun) return;
    _begun = true;
    _stepManager->StartRendering();
    ResetLineDrawerSettings();
    if (_lineDrawer) {
        _lineDrawer->Activate();
        _lineDrawer->LineDrawn.Subscribe(this, &GuidedDrawingSession::OnLineDrawn);
    }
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
    StopRoutine(_prewarm);
    if (IsActive()) _prewarm = StartRoutine(PrewarmNextStep());
}

Routine GuidedDrawingSession::PrewarmNextStep() {
    co_await NextFrame{};
    if (SplineStepHostBase* next = _stepManager->PeekNextStepHost()) next->Prewarm();
}

// Late, so that the router has ended a stroke in a resized window before the camera's move would cancel it.
void GuidedDrawingSession::OnLateUpdate() {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost) return;
    step->StepHost->isCalm = IsLineDrawerStrokeActive();
    ApplyPendingBrushOverrideIfNeeded();  // nobody tells of a stroke that was given up
    _cameraFocusManager->KeepInView(step->StepHost.Get());
}

// --- strokes --------------------------------------------------------------------------------------------------------

void GuidedDrawingSession::OnLineDrawn(const std::shared_ptr<DrawnLine>& drawnLine) {
    if (!drawnLine) return LogError("[GuidedDrawingSession] The drawn stroke has no line.");
    Step* step = CurrentStep();
    if (!step || !step->StepHost) return LogError("CurrentStep or StepHost is null.");
    StampTimes(*drawnLine);
    if (_similarityRouter->ValidateModeration(*drawnLine, step->ReferenceSource(), _moderation)) {
        FileLine(*step, drawnLine);
    } else {
        step->Dissolve({drawnLine, CreateStepRuntimeSettings(*step), step->StepIndex},
                       DeletionReason::ModerationRejected);
        OnRemoveLineAnimated.Raise();
    }
    ApplyPendingBrushOverrideIfNeeded();
}

void GuidedDrawingSession::StampTimes(DrawnLine& line) {
    const auto now = static_cast<int64_t>((Time::RealNow() - _sessionStart) * 1000);
    const int64_t start = std::max<int64_t>(now - line.DurationMs, 0);
    line.PauseBeforeMs = ToInt(start - _lastFinishMs);
    line.StartMs = ToInt(start);
    line.EndMs = ToInt(now);
    _lastFinishMs = now;
}

void GuidedDrawingSession::FileLine(Step& step, const std::shared_ptr<DrawnLine>& line) {
    // Cells stay in their grid; everything else hangs below its step from now on.
    if (line->Source() != DrawnLine::SourceType::TileGrid && line->SceneObject()) {
        if (Node* root = GetStepRoot(step.StepIndex)) line->SceneObject()->SetParent(root);
    }
    step.Lines.push_back({line, CreateStepRuntimeSettings(step), step.StepIndex});
    // What rests here rests in replays too, though their lines are a little shorter and would leave more room.
    if (!line->TryGetSceneComponent<MovingInk>()) step.Lines.back().LineSettings->animationType = {};
    // A room may have made plain ink of it.
    if (const auto* ink = line->TryGetSceneComponent<LineMeshRenderer>(); ink && !ink->IsStampMode()) {
        LineDrawnType& brush = step.Lines.back().LineSettings->lineType;
        if (LineDrawnTypeUtility::IsStamp(brush)) brush = line->LineType();
    }
    line->SetSortingLayerName(step.SortingLayerName());
    line->SetSortingOrder(step.BaseSortingOrder + static_cast<int>(step.Lines.size()));
    GiveBrushToDrawer(step);
    _stepManager->UpdateStepProgress();
}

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
    FinishStroke();
    const Step* step = CurrentStep();
    if (step && step->Lines.empty()) return;
    if (!step || _stepManager->IsLastStep()) return CompleteDrawing();
    _stepManager->MoveToNextStep();
    _brushOverride.reset();
    _pendingBrushOverride.reset();
    GetStepRoot(_stepManager->CurrentStepIndex());  // there for whoever looks for it, strokes or not
    ResetLineDrawerSettings();
    BeginStep();
    StepCompleted.Raise(_stepManager->StepCount());
}

void GuidedDrawingSession::CompleteDrawing() {
    _stepManager->FinalizeCurrentStep();
    const std::vector<Step*> steps = _stepManager->GetCompletedSteps();
    std::vector<std::shared_ptr<DrawnLine>> lines;
    float accuracy = 0;
    for (const Step* step : steps) {
        const auto drawn = step->GetDrawnLines();
        lines.insert(lines.end(), drawn.begin(), drawn.end());
        accuracy += step->Similarity;
    }
    if (!steps.empty()) accuracy /= static_cast<float>(steps.size());
    if (_lineDrawer) _lineDrawer->LineDrawn.UnsubscribeAll(this);
    DrawCompleted.Raise(lines, accuracy, steps);
}

bool GuidedDrawingSession::UndoLastDrawnLine() {
    if (!CurrentStep()) return false;
    FinishStroke();
    const int before = _stepManager->StepCount();
    const bool removed = _stepManager->UndoLastDrawnLine();
    ResetLineDrawerSettings();
    if (_stepManager->StepCount() < before) BeginStep();
    UndoPerformed.Raise(_stepManager->StepCount());
    return removed;
}

void GuidedDrawingSession::UpdateLineWidth(float value) {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost) return;
    step->StepHost->settings.SetBrushWidth(GetBrushWidthMode(), value);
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
    const Step* step = CurrentStep();
    if (!step || !LineDrawnTypeUtility::IsBrushOverride(lineType) || IsLockedSpecialMode(*step)) return;
    if (IsLineDrawerStrokeActive()) {
        _pendingBrushOverride = lineType;
        return;
    }
    _pendingBrushOverride.reset();
    _brushOverride = lineType;
    ResetLineDrawerSettings();
}

void GuidedDrawingSession::ClearBrushOverrideForCurrentStep() {
    const Step* step = CurrentStep();
    if (!step || IsLockedSpecialMode(*step)) return;
    if (IsLineDrawerStrokeActive()) {
        _pendingBrushOverride = LineDrawnType::Fill;
        return;
    }
    _pendingBrushOverride.reset();
    _brushOverride.reset();
    ResetLineDrawerSettings();
}

void GuidedDrawingSession::ApplyPendingBrushOverrideIfNeeded() {
    if (!_pendingBrushOverride) return;
    const LineDrawnType brush = *std::exchange(_pendingBrushOverride, std::nullopt);
    LineDrawnTypeUtility::IsBrushOverride(brush) ? UpdateBrushForStepDrawing(brush)
                                                 : ClearBrushOverrideForCurrentStep();
}

// --- the drawer's brush ---------------------------------------------------------------------------------------------

void GuidedDrawingSession::ResetLineDrawerSettings() {
    const Step* step = CurrentStep();
    if (!step || !step->StepHost || !_lineDrawer) return;
    GiveBrushToDrawer(*step);
    const HintSettings& settings = step->StepHost->settings;
    LineWidthUpdated.Raise(settings.GetBrushWidth(GetBrushWidthMode()));
    LineColorUpdated.Raise(settings.color);
    BrushLineTypeUpdated.Raise(ResolveRuntimeLineType(*step));
}

// The drawer writes the player's changes into its settings, so it gets an object of its own.
void GuidedDrawingSession::GiveBrushToDrawer(const Step& step) {
    _lineDrawer->ApplySettings(CreateStepRuntimeSettings(step), step.StepIndex);
    _lineDrawer->SetSortingOrder(step.BaseSortingOrder + static_cast<int>(step.Lines.size()) + 1);
}

std::shared_ptr<LineRuntimeSettings> GuidedDrawingSession::CreateStepRuntimeSettings(const Step& step) const {
    const HintSettings& settings = step.StepHost->settings;
    std::shared_ptr<LineRuntimeSettings> runtime = _lineTypeSettingsService->CreateRuntime(
        ResolveRuntimeLineType(step), settings.color, settings.GetBrushWidth(GetBrushWidthMode()), step.AnimationType);
    runtime->sortingLayerName = step.SortingLayerName();
    return runtime;
}

LineDrawnType GuidedDrawingSession::ResolveRuntimeLineType(const Step& step) const {
    return _brushOverride && !IsLockedSpecialMode(step) ? *_brushOverride : step.Type;
}

bool GuidedDrawingSession::IsLockedSpecialMode(const Step& step) const {
    return GetBrushWidthMode() == BrushWidthMode::PixelDiscrete || LineDrawnTypeUtility::IsSpecialLockedMode(step.Type);
}

BrushWidthMode GuidedDrawingSession::GetBrushWidthMode() const {
    const auto* provider = dynamic_cast<IBrushWidthModeProvider*>(_lineDrawer);
    return provider ? provider->WidthMode() : BrushWidthMode::ContinuousWorld;
}

bool GuidedDrawingSession::IsAnythingDrawn() const {
    return _begun && (_stepManager->HasLines() || IsLineDrawerStrokeActive());
}

bool GuidedDrawingSession::IsLineDrawerStrokeActive() const {
    const auto* provider = dynamic_cast<IStrokeActivityProvider*>(_lineDrawer);
    return provider && provider->IsStrokeActive();
}

// --- coming back to a room ------------------------------------------------------------------------------------------

void GuidedDrawingSession::RestoreRealtimeFinalStrokes(const std::vector<FinalStrokeData>& strokes,
                                                       int localActorNumber) {
    if (!_stepManager) return;
    std::map<int, std::vector<LineData>> linesByStep;
    for (const FinalStrokeData& stroke : strokes) {
        if (stroke.actorNumber != localActorNumber) continue;
        if (std::optional<LineData> line = RestoreLine(stroke)) {
            linesByStep[line->StepIndex].push_back(std::move(*line));
        }
    }
    if (linesByStep.empty()) return;
    _stepManager->RestoreStepsFromLineData(linesByStep, linesByStep.rbegin()->first);
    ResetLineDrawerSettings();
    BeginStep();
}

std::optional<LineData> GuidedDrawingSession::RestoreLine(const FinalStrokeData& stroke) {
    const int stepIndex = std::max(stroke.stepIndex, 0);
    if (static_cast<size_t>(stepIndex) >= renderables.size() || !renderables[static_cast<size_t>(stepIndex)]) return {};
    const HintSettings& hint = renderables[static_cast<size_t>(stepIndex)]->settings;
    const auto brush = static_cast<LineDrawnType>(stroke.lineType);

    LineDataForSave saved;
    for (size_t i = 0; i < std::min(stroke.xs.size(), stroke.ys.size()); ++i) {
        saved.Points.emplace_back(stroke.xs[i], stroke.ys[i]);
    }
    if (saved.Points.size() < 2) return {};
    saved.LineType = LineDrawnTypeUtility::IsStamp(brush) && !stroke.isPlain ? brush : hint.LineType();
    saved.LineColor = {stroke.r, stroke.g, stroke.b, stroke.a > 0 && !stroke.isPlain ? stroke.a : 1};
    saved.LineWidth = std::max(stroke.lineWidth, 0.001f) * kInkWidthMul;
    saved.SortingLayerName = stroke.sortingLayer.empty() ? hint.SortingLayerName() : stroke.sortingLayer;
    saved.SortingOrder = stroke.sortingOrder;
    saved.StepIndex = stepIndex;
    saved.AnimationType = hint.AnimationType();

    Node* root = GetStepRoot(stepIndex);
    if (!root) return {};
    ReplayLineFactory factory(_lineTypeSettingsService, false);
    const std::unique_ptr<IReplayLineRenderer> replay =
        factory.CreateEmpty(saved, ReplayRendererType::LineMeshRenderer, root);
    if (!replay) return {};
    replay->SetPositions(saved.Points);
    replay->RebuildIfNeeded();
    return LineData{DrawnLine::FromLineMeshRenderer(replay->TryGetLineMeshRenderer()),
                    factory.CreateReplayRuntimeSettings(saved), stepIndex};
}

}  // namespace quenrel

#include "Game/Multiplayer/Ghosts/RemoteDrawingDisplay.h"

#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Effects/MeshLineRemovalAnimator.h"
#include "Game/GuidedDrawing/FinalAnimation/IFinalDrawingAnimation.h"
#include "Game/GuidedDrawing/Session/DrawnStepsContainer.h"
#include "Game/Multiplayer/Ghosts/GhostHand.h"

namespace quenrel {

namespace {

constexpr float kLongestRest = 60;  // seconds; whoever drew it may have been called away

float PauseAt(const std::vector<float>& pauses, size_t index) {
    return index < pauses.size() ? std::min(pauses[index], kLongestRest) : 0;
}

// What the game took off the player's page dissolves, as it did there.
void HandleDeletion(const LineDataForSave& stored, const IReplayLineRenderer& line) {
    Node* node = line.SceneObject();
    if (!stored.IsDeleted || !node) return;
    if (stored.DeletedBy != DeletionReason::ModerationRejected &&
        stored.DeletedBy != DeletionReason::AutoClearByError) {
        node->Destroy();
    } else if (line.TryGetLineRenderer()) {
        node->GetOrAdd<LineRemovalAnimator>();
    } else {
        node->GetOrAdd<MeshLineRemovalAnimator>();
    }
}

}  // namespace

void RemoteDrawingDisplay::Construct(IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService,
                                     ILineTypeSettingsService* lineTypeSettingsService) {
    _finalDrawingAnimationPlaybackService = finalDrawingAnimationPlaybackService;
    _lineTypeSettingsService = lineTypeSettingsService;
    EnsureReplayRuntimeSettingsLoaded();
}

void RemoteDrawingDisplay::EnsureReplayRuntimeSettingsLoaded() {
    if (_lineTypeSettingsService) {
        _lineTypeSettingsService->Load();
    } else {
        LogWarning("[RemoteDrawingDisplay] LineTypeSettingsService is null. Stamp brushes will fallback to ribbon.");
    }
    _replayFactory = {_lineTypeSettingsService, DevicePerformanceManager::ActiveLevel() == PerformanceLevel::Low};
}

void RemoteDrawingDisplay::SetOpponentIndex(int idx) {
    _opponentIndex = idx;
    if (_pen) _pen->SetOpponentIndex(idx);
}

// --- drawing ---------------------------------------------------------------------------------------------------------

void RemoteDrawingDisplay::StartDisplay(std::shared_ptr<RemoteDrawingData> data) {
    StopDisplay();
    EnsureReplayRuntimeSettingsLoaded();
    _drawingData = std::move(data);
    _replay = std::exchange(_nextReplay, nullptr);
    _isCompleted = false;
    if (!_drawingData || _drawingData->Lines.empty()) {
        LogWarning("[RemoteDrawingDisplay] Empty data");
        return FinishDisplay();
    }
    if (!_replay) {
        _replay = std::make_shared<PreparedReplay>(
            PrepareReplay(*_drawingData, _opponentIndex, DevicePerformanceManager::ActiveLevel()));
    }
    _drawingData->DrawingDurationSeconds = _replay->DrawingDurationSeconds;
    if (_replay->LinesByStep.empty()) return FinishDisplay();
    _isActive = true;
    _displayRoutine = StartRoutine(DisplayAllStepsAsync(_replay));
}

Routine RemoteDrawingDisplay::DisplayAllStepsAsync(Replay replay) {
    GhostHand hand(*replay, _pen.Get());
    const auto& steps = replay->LinesByStep;
    size_t stepsDone = 0, linePauses = 0;
    for (const auto& [key, strokes] : steps) {
        float pause = stepsDone == 0 ? std::min(replay->InitialDelaySec, kLongestRest)
                                     : PauseAt(replay->StepPauses, stepsDone - 1);
        for (const LinePlaybackInfo& stroke : strokes) {
            if (pause > 0) {
                const float left = hand.TimeLeftOf(std::exchange(pause, 0));
                hand.ReachFor(stroke, left);
                co_await RealSeconds{left};
            }
            const std::unique_ptr<IReplayLineRenderer> line = CreateLine(stroke.Data);
            if (!line) continue;
            co_await hand.DrawLineAsync(*line, stroke);

            if (&stroke != &strokes.back()) pause = PauseAt(replay->LinePauses, linePauses++);
            if (stroke.Data.IsDeleted && stroke.Data.DeletedBy == DeletionReason::Undo && pause > 0) {
                const float doubt = pause * hand.DrawUndoMoment();
                co_await RealSeconds{hand.TimeLeftOf(doubt)};
                pause -= doubt;
            }
            HandleDeletion(stroke.Data, *line);
        }
        OnRemoteProgressChanged.Raise(_opponentIndex,
                                      static_cast<float>(++stepsDone) / static_cast<float>(steps.size()));
        if (!_isActive || _replay != replay) co_return;  // whoever heard it has stopped us, or started anew
    }
    FinishDisplay();
}

// None for a stroke that can't be shown.
std::unique_ptr<IReplayLineRenderer> RemoteDrawingDisplay::CreateLine(const LineDataForSave& stored) {
    const int step = stored.StepIndex >= 0 ? stored.StepIndex : std::max(stored.SortingOrder / 100, 0);
    try {
        return _replayFactory.CreateEmpty(stored, _remoteRendererType,
                                          EnsureStepsContainer().GetOrCreateStepRoot(step));
    } catch (const std::exception& error) {
        LogError(std::string("[RemoteDrawingDisplay] Failed to create replay line: ") + error.what());
        return nullptr;
    }
}

DrawnStepsContainer& RemoteDrawingDisplay::EnsureStepsContainer() {
    if (!_stepsContainer) {
        _stepsContainer =
            Node::Create("RemoteSteps_" + std::to_string(_opponentIndex), &GetNode()).Add<DrawnStepsContainer>();
    }
    return *_stepsContainer;
}

void RemoteDrawingDisplay::CompleteAllRemainingSteps() {
    StopDisplay();
    EnsureReplayRuntimeSettingsLoaded();
    if (!_replay) return FinishDisplay();
    for (const auto& [key, strokes] : _replay->LinesByStep) {
        for (const LinePlaybackInfo& stroke : strokes) {
            const auto line = stroke.Data.IsDeleted ? nullptr : CreateLine(stroke.Data);
            if (!line) continue;
            line->BeginBatch();
            line->SetPositions(stroke.Points);
            line->EndBatch();
        }
    }
    FinishDisplay();
}

// --- ending ----------------------------------------------------------------------------------------------------------

void RemoteDrawingDisplay::FinishDisplay() {
    _isCompleted = true;
    if (_pen) _pen->Hide();
    TryStartFinalAnimation();
    OnDrawingComplete.Raise(_opponentIndex, _drawingData);
}

void RemoteDrawingDisplay::TryStartFinalAnimation() {
    if (!_stepsContainer || !_drawingData->FinalAnimationPlan || !_finalDrawingAnimationPlaybackService) return;
    try {
        _finalAnimationHandle =
            _finalDrawingAnimationPlaybackService->TryStart(_stepsContainer.Get(), &*_drawingData->FinalAnimationPlan);
    } catch (const std::exception& error) {
        LogWarning(std::string("[RemoteDrawingDisplay] Failed to start final animation: ") + error.what());
    }
}

void RemoteDrawingDisplay::StopFinalAnimationSafe() {
    try {
        if (const auto handle = std::exchange(_finalAnimationHandle, nullptr)) handle->Stop();
    } catch (const std::exception& error) {
        LogWarning(std::string("[RemoteDrawingDisplay] Failed to stop final animation: ") + error.what());
    }
}

void RemoteDrawingDisplay::PauseForAd() {
    _isActive = false;
    StopRoutine(std::exchange(_displayRoutine, {}));
    StopFinalAnimationSafe();
    if (_pen) _pen->Hide();
}

void RemoteDrawingDisplay::StopDisplay() {
    PauseForAd();
    if (_stepsContainer) _stepsContainer->GetNode().Destroy();
}

void RemoteDrawingDisplay::ReportActions() {
    StopDisplay();
    _isCompleted = true;
    if (_drawingData) _drawingData->DrawingDurationSeconds = 0;
    OnDrawingComplete.Raise(_opponentIndex, _drawingData);
}

}  // namespace quenrel

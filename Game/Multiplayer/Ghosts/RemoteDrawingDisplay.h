// One ghost drawing its part: stroke after stroke in real time, with its pen, its pauses and the strokes it took back.
// When it has finished, the part comes alive.
//
//   display = drawingFactory->CreateRemoteDrawingDisplay();
//   display->Construct(playback, lineTypes);
//   display->SetOpponentIndex(slot);
//   display->SetPreparedReplay(std::move(replay));  // made on a worker
//   display->StartDisplay(record);
#pragma once

#include <memory>
#include <string>

#include "Engine/Base/Event.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/Multiplayer/Timeline/PreparedReplay.h"

namespace quenrel {

class DrawnStepsContainer;
class IFinalDrawingAnimationPlaybackHandle;
class IFinalDrawingAnimationPlaybackService;
class PenMarker;

class RemoteDrawingDisplay : public Component {
public:
    Event<int, float> OnRemoteProgressChanged;  // the opponent's index, the share of its steps that is done
    Event<int, std::shared_ptr<RemoteDrawingData>> OnDrawingComplete;  // finished, or reported

    void Construct(IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService,
                   ILineTypeSettingsService* lineTypeSettingsService);
    void SetOpponentIndex(int idx);
    void SetOpponentPath(std::string path) { _partPath = std::move(path); }
    // For the next start, which otherwise has to prepare its record within the frame.
    void SetPreparedReplay(PreparedReplay replay) { _nextReplay = std::make_shared<PreparedReplay>(std::move(replay)); }

    void StartDisplay(std::shared_ptr<RemoteDrawingData> data);  // with nothing to replay it completes at once
    void StopDisplay();                                          // takes its strokes away
    void PauseForAd();                                           // leaves them, and never goes on
    void StopAndClearForAd() { StopDisplay(); }
    void ReportActions();              // vanishes, and counts as completed in no time
    void CompleteAllRemainingSteps();  // the finished part, at once

    bool IsCompleted() const { return _isCompleted; }
    const std::shared_ptr<RemoteDrawingData>& DrawingData() const { return _drawingData; }
    float Accuracy() const { return _drawingData ? _drawingData->Accuracy : 0; }
    int OpponentIndex() const { return _opponentIndex; }
    const std::string& PartPath() const { return _partPath; }

    FIELDS(_pen, _remoteRendererType)
    void OnDestroyed() override { StopDisplay(); }

private:
    using Replay = std::shared_ptr<const PreparedReplay>;

    Routine DisplayAllStepsAsync(Replay replay);
    std::unique_ptr<IReplayLineRenderer> CreateLine(const LineDataForSave& stored);
    void FinishDisplay();
    void TryStartFinalAnimation();
    void StopFinalAnimationSafe();
    void EnsureReplayRuntimeSettingsLoaded();
    DrawnStepsContainer& EnsureStepsContainer();

    Ref<PenMarker> _pen;
    ReplayRendererType _remoteRendererType = ReplayRendererType::LineMeshRenderer;

    IFinalDrawingAnimationPlaybackService* _finalDrawingAnimationPlaybackService = nullptr;
    ILineTypeSettingsService* _lineTypeSettingsService = nullptr;
    ReplayLineFactory _replayFactory{nullptr, false};

    int _opponentIndex = -1;
    std::string _partPath;
    std::shared_ptr<RemoteDrawingData> _drawingData;
    Replay _replay, _nextReplay;
    RoutineHandle _displayRoutine;
    bool _isActive = false, _isCompleted = false;

    Ref<DrawnStepsContainer> _stepsContainer;  // all its strokes hang below
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> _finalAnimationHandle;
};

}  // namespace quenrel

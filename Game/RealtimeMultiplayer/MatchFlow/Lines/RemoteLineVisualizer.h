// An opponent's seat in a live match: it listens to the room by itself, and shows that player's strokes as they are
// drawn and taken back. When the player has finished, the part comes alive.
//
//   viz = drawingFactory->CreateRemoteLineVisualizer();
//   viz->Construct(playback, lineTypes);
//   viz->Initialize(realtime, player, slot);
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Engine/Scene/Node.h"
#include "Game/DrawScripts/Strokes/ReplayLineFactory.h"
#include "Game/DrawingLibrary/Records/DrawingData.h"
#include "Game/Multiplayer/Ghosts/PenMarker.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLiveStroke.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteStrokes.h"

namespace quenrel {

class DrawnLine;
class DrawnStepsContainer;
class IFinalDrawingAnimationPlaybackHandle;
class IFinalDrawingAnimationPlaybackService;
class IRealtimeMultiplayerService;
struct AppendLineData;
struct BeginLineData;
struct FinalStrokeData;
struct RealtimeDrawingSnapshotDto;

class RemoteLineVisualizer : public Component {
public:
    // Without a playback service it never comes alive.
    void Construct(IFinalDrawingAnimationPlaybackService* finalDrawingAnimationPlaybackService,
                   ILineTypeSettingsService* lineTypeSettingsService);
    void Initialize(IRealtimeMultiplayerService* net, int player, int opponentIndex);
    void SetPlayer(int player);  // another one sits here now

    // Whichever of these comes second starts the animation. The plan is copied; it also arrives by itself.
    void SetFinalAnimationPlan(const FinalDrawingAnimationPlan* plan);
    void CompleteAndPlayFinalAnimation();

    void Disable(bool clearStrokes);  // it hears nothing until it is enabled again
    void Enable();

    OpponentDrawingData BuildDrawingDataSnapshot(const std::string& playerName, int index, int durationSeconds,
                                                 float accuracy);
    // The finished strokes once more, for a picture that is taken within this frame.
    std::vector<std::shared_ptr<DrawnLine>> BuildPreviewLines();

    void RemoveVisualizer();  // destroys it, with all that it drew

    FIELDS(_pen, _remoteRendererType, _baseRemoteTargetStep, _remoteMaxSubdiv, _remoteStampStepMultiplier,
           _ribbonLiveRebuildInterval, _stampLiveRebuildInterval, _ribbonMinRawDeltaForLiveRebuild,
           _stampMinRawDeltaForLiveRebuild)
    void OnLateUpdate() override;
    void OnDestroyed() override;

private:
    void Listen();
    void StopListening();
    bool Hears(int player) const { return IsEnabled() && player == _player; }
    bool IsFromHere(int player) const;  // also whose seat it is while a guest has it, or the other way round

    void OnRemoteBegin(const BeginLineData& begin);
    void OnRemoteAppend(const AppendLineData& points);
    void OnRemoteEnd(int player);
    void OnRemoteRemove(int player, const FinalStrokeData* stroke);
    void OnFinalStroke(const FinalStrokeData& stroke);
    void OnFinalAnimationPlanReceived(int player, const FinalDrawingAnimationPlan& plan);
    void OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& drawn);
    void ShowAllOf(int player, const std::vector<FinalStrokeData>& strokes);

    bool ConfirmLiveStroke(int player, const LineDataForSave& record);
    void CloseLiveStroke();
    void DropWhatWasCutOff();
    std::unique_ptr<IReplayLineRenderer> CreateLine(const LineDataForSave& stroke);

    void TryStartFinalAnimation();
    void StopFinalAnimation();

    Ref<PenMarker> _pen;
    ReplayRendererType _remoteRendererType = ReplayRendererType::LineMeshRenderer;
    float _baseRemoteTargetStep = 0.05f;
    int _remoteMaxSubdiv = 16;
    float _remoteStampStepMultiplier = 1.35f;
    float _ribbonLiveRebuildInterval = 0.016f, _stampLiveRebuildInterval = 0.055f;
    int _ribbonMinRawDeltaForLiveRebuild = 1, _stampMinRawDeltaForLiveRebuild = 4;

    IFinalDrawingAnimationPlaybackService* _finalDrawingAnimationPlaybackService = nullptr;
    ReplayLineFactory _replayFactory{nullptr, false};
    IRealtimeMultiplayerService* _net = nullptr;
    int _player = 0, _seat = -1;
    float _zPlane = 0;

    RemoteLiveStroke _live;
    StrokeIdentity _liveIdentity;
    std::optional<LineDataForSave> _liveRecord;  // comes first where many points are still flowing
    bool _hasEnded = false;  // its author has lifted the pen, and the last points are still flowing here
    RemoteStrokes _finished{[this](const LineDataForSave& stroke) { return CreateLine(stroke); }};
    Ref<DrawnStepsContainer> _drawnStepsContainer;

    bool _ownerCompleted = false;
    std::optional<FinalDrawingAnimationPlan> _finalAnimationPlan;
    std::shared_ptr<IFinalDrawingAnimationPlaybackHandle> _finalAnimationHandle;
};

// What the states of a match keep of an opponent.
struct RemoteInfo {
    Ref<RemoteLineVisualizer> Viz;
    int Index = 0;  // the slot in the HUD, and the figure on the pen
};

}  // namespace quenrel

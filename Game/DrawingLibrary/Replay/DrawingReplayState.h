/*
 * Replays a saved picture on a screen of its own, with buttons to go back, skip, replay and share.
 * Entering hands the record to a coroutine that carries a cancel token, so work that is still
 * waiting can be called off when the state is left. The participants, the scene hierarchy and the
 * playback are members here and outlive the single handlers, which all work on the same page.
 */
#pragma once

#include "Game/DrawingLibrary/Records/FullDrawingData.h"
#include "Game/DrawingLibrary/Replay/ReplayPlaybackController.h"
#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"

namespace quenrel {

class Camera;
class CameraController;
class DrawingReplay;
class IAnalyticService;
class IImageGenerator;
class ISceneLoader;
class IShareService;
class IUIFactory;
class InputRouter;
class StateMachine;

// A saved drawing draws itself again, and then comes alive.
class DrawingReplayState : public IPayloadedState<FullDrawingData>, public IGameInvitePollingAllowedState {
public:
    DrawingReplayState(StateMachine* stateMachine, IUIFactory* uiFactory, ISceneLoader* sceneLoader,
                       IImageGenerator* shareImageGenerator, IShareService* shareService, IRoutineRunner* routineRunner,
                       IAnalyticService* analyticService, IFinalDrawingAnimationPlaybackService* finalAnimations,
                       ILineTypeSettingsService* lineTypeSettingsService);

    void Enter(FullDrawingData drawingData) override;
    void Exit() override;

private:
    Task<> EnterAsync(FullDrawingData drawingData, CancelToken left);
    void SetupHud();
    void SetupCameraInput(Camera& camera);

    void OnBackButtonClick();
    void OnSkipButtonClick();
    void OnReplayButtonClick();
    void OnShareButtonClick();
    Task<> ShareAsync(CancelToken left);

    void StopEverything();
    void ClearPage();
    // Has the shape of the playback's completion callback, which comes per participant: an
    // opponent with few strokes can come alive while the player's are still growing.
    void TryStartReplayFinalAnimation(ReplayParticipantContext& ctx);

    StateMachine* _stateMachine;
    IUIFactory* _uiFactory;
    ISceneLoader* _sceneLoader;
    IImageGenerator* _shareImageGenerator;
    IShareService* _shareService;
    IAnalyticService* _analyticService;
    IFinalDrawingAnimationPlaybackService* _finalAnimations;
    ILineTypeSettingsService* _lineTypeSettingsService;
    ReplayRuntimeHierarchy _runtimeHierarchy;
    // Keeps raw pointers to what it is built with. Members are built in the order of declaration
    // and destroyed in reverse, so the hierarchy above exists for as long as this does.
    ReplayPlaybackController _playback;

    EnterVersion _visit;
    // Running routines hold references to the elements, so stop them before this vector is
    // refilled, resized or cleared.
    std::vector<ReplayParticipantContext> _participants;
    bool _neon = false;
    bool _shareInProgress = false;
    Ref<DrawingReplay> _hud;
    Ref<InputRouter> _inputRouter;
    Ref<CameraController> _cameraController;
};

}  // namespace quenrel

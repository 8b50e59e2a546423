/*
 * Runs the screen on which a saved drawing is drawn again. Entering loads the scene, turns the
 * drawing into participants, connects the buttons and starts the first replay. The replay, skip
 * and share buttons each clear the page first and then play the participants or complete them at
 * once. Work that waits holds the token of its visit and checks it afterwards, since the player
 * may have left in the meantime. Leaving stops playback before the objects it plays on are
 * destroyed.
 */
#include "Game/DrawingLibrary/Replay/DrawingReplayState.h"

#include "Game/DrawScripts/Brushes/ILineTypeSettingsService.h"
#include "Game/DrawScripts/Effects/PostProcessManager.h"
#include "Game/DrawScripts/Input/CameraController.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Replay/DrawingReplay.h"
#include "Game/DrawingLibrary/Replay/ReplayParticipantBuilder.h"
#include "Game/DrawingLibrary/Replay/ReplayShareBuilder.h"
#include "Game/DrawingLibrary/Saving/IImageGenerator.h"
#include "Game/DrawingLibrary/Sketchbook/SketchbookState.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Services/Outreach/IShareService.h"

namespace quenrel {

namespace {
constexpr double kDoubleTap = 0.5;  // seconds; the picture is made sooner than that
}

DrawingReplayState::DrawingReplayState(StateMachine* stateMachine, IUIFactory* uiFactory, ISceneLoader* sceneLoader,
                                       IImageGenerator* shareImageGenerator, IShareService* shareService,
                                       IRoutineRunner* routineRunner, IAnalyticService* analyticService,
                                       IFinalDrawingAnimationPlaybackService* finalAnimations,
                                       ILineTypeSettingsService* lineTypeSettingsService)
    : _stateMachine(stateMachine),
      _uiFactory(uiFactory),
      _sceneLoader(sceneLoader),
      _shareImageGenerator(shareImageGenerator),
      _shareService(shareService),
      _analyticService(analyticService),
      _finalAnimations(finalAnimations),
      _lineTypeSettingsService(lineTypeSettingsService),
      _playback(routineRunner, &_runtimeHierarchy, ReplayRendererType::LineMeshRenderer, lineTypeSettingsService) {}

void DrawingReplayState::Enter(FullDrawingData drawingData) {
    RunSafe(EnterAsync(std::move(drawingData), _visit.Enter()), "[DrawingReplayState]");
}

void DrawingReplayState::Exit() {
    _visit.Exit();
    // A share that was cut off by leaving doesn't reset this itself; without this line the button
    // would stay dead on the next visit.
    _shareInProgress = false;
    // Has to come before the participants are destroyed and cleared, because running final
    // animations use their containers and plans.
    StopEverything();
    _runtimeHierarchy.DestroyAll(_participants);
    _participants.clear();
    if (_hud) _hud->UnsubscribeAll(this);  // it stays until the next scene is there
    // The camera and input parts, like the panel above, are missing when the player leaves before
    // entering got that far.
    if (_cameraController) _cameraController->SetEnabled(false);
    if (_inputRouter) _inputRouter->StopInput();
}

Task<> DrawingReplayState::EnterAsync(FullDrawingData drawingData, CancelToken left) {
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::DrawingReplay);
        // The player may have left during loading; going on would build a replay for a state that
        // is no longer active.
        if (left.IsCancelled()) co_return;
        _lineTypeSettingsService->Load();
        // Kept beyond this method because the shared picture needs it too.
        _neon = drawingData.Data.Neon;
        if (_neon) PostProcessManager::EnableNeonEffects(Camera::Main());
        // Moves out the strokes but not the metadata, which is still read for the analytics below.
        _participants = ReplayParticipantBuilder::Build(std::move(drawingData.Data));
        SetupHud();
        // The first run goes the same way as a press of the replay button, which also prepares the
        // page.
        OnReplayButtonClick();
        _analyticService->LogSavedDrawingDisplay(&drawingData.Metadata);
        if (Camera* camera = Camera::Main()) SetupCameraInput(*camera);
    } catch (...) {
        if (!left.IsCancelled()) _stateMachine->Enter<SketchbookState>();  // there may be no button to get there
        throw;
    }
}

void DrawingReplayState::SetupHud() {
    _hud = _uiFactory->DrawingReplayHUD();
    _hud->BackButtonClick.Subscribe(this, &DrawingReplayState::OnBackButtonClick);
    _hud->ShareButtonClick.Subscribe(this, &DrawingReplayState::OnShareButtonClick);
    _hud->SkipButtonClick.Subscribe(this, &DrawingReplayState::OnSkipButtonClick);
    _hud->ReplayButtonClick.Subscribe(this, &DrawingReplayState::OnReplayButtonClick);
    _hud->Construct();
}

void DrawingReplayState::SetupCameraInput(Camera& camera) {
    _inputRouter = camera.GetNode().GetOrAdd<InputRouter>();
    _inputRouter->Construct();
    _inputRouter->StartInput();
    // Comes after the router, which the camera controller is given.
    _cameraController = camera.GetNode().GetOrAdd<CameraController>();
    _cameraController->Construct(_inputRouter.Get());
}

// --- the buttons -----------------------------------------------------------------------------------------------------

void DrawingReplayState::OnBackButtonClick() { _stateMachine->Enter<SketchbookState>(); }

void DrawingReplayState::OnSkipButtonClick() {
    ClearPage();
    _playback.CompleteAllInstantly(_participants);
    // Completing at once takes no callback, so the final animations are started here by hand.
    for (ReplayParticipantContext& ctx : _participants) TryStartReplayFinalAnimation(ctx);
}

void DrawingReplayState::OnReplayButtonClick() {
    ClearPage();
    // The callback gets the participant whose final animation is due, so one can begin its own
    // without regard to the others.
    _playback.StartAll(_participants, [this](ReplayParticipantContext& ctx) { TryStartReplayFinalAnimation(ctx); });
}

void DrawingReplayState::OnShareButtonClick() {
    // Sets the flag and tests its old value in one step, so a second press during a share does
    // nothing.
    if (std::exchange(_shareInProgress, true)) return;
    RunSafe(ShareAsync(_visit.Token()), "[DrawingReplayState]");
}

// The drawing sits for its picture: complete, and still until another button is pressed.
Task<> DrawingReplayState::ShareAsync(CancelToken left) {
    // Leaving ends the share quietly, while other failures are logged; neither gets out of this
    // method.
    try {
        ClearPage();
        _playback.CompleteAllInstantly(_participants);
        const std::string picture = co_await _shareImageGenerator->GenerateImageForShareAsync(
            ReplayShareBuilder(_runtimeHierarchy).BuildCombinedShareLines(_participants), _neon, left);
        // A picture that was finished after the player left must not open the share dialog over
        // another screen.
        left.ThrowIfCancelled();
        _shareService->ShareGeneratedImage(picture);  // which also tells the player when there is none
        // Holds the flag for another half second, so that the second tap of a double tap doesn't
        // start a second share.
        co_await Delay(kDoubleTap, left);
    } catch (const Cancelled&) {
    } catch (...) {
        LogWarning("[DrawingReplayState] Share failed: " + Describe());
    }
    // After leaving, the flag belongs to the next visit, which may have a share of its own
    // running.
    if (!left.IsCancelled()) _shareInProgress = false;
}

// --- the page --------------------------------------------------------------------------------------------------------

void DrawingReplayState::StopEverything() {
    for (ReplayParticipantContext& ctx : _participants) {
        // Empties the handle before stopping, so that an animation isn't stopped a second time
        // through it.
        if (ctx.FinalAnimationHandle) std::exchange(ctx.FinalAnimationHandle, nullptr)->Stop();
    }
    _playback.StopAll(_participants);
}

void DrawingReplayState::ClearPage() {
    // Old playback must end before the participants' runtime objects are set up anew, or it would
    // go on drawing into the fresh page.
    StopEverything();
    _runtimeHierarchy.InitializeParticipantsRuntime(_participants);
}

void DrawingReplayState::TryStartReplayFinalAnimation(ReplayParticipantContext& ctx) {
    // Participants without a container or a plan simply end with their finished drawing.
    if (!ctx.StepsContainer || !ctx.Data.FinalAnimationPlan) return;
    // The plan is passed as a pointer into the participant, so _participants must keep its
    // elements in place while the animation runs.
    ctx.FinalAnimationHandle = _finalAnimations->TryStart(ctx.StepsContainer.Get(), &*ctx.Data.FinalAnimationPlan);
}

}  // namespace quenrel

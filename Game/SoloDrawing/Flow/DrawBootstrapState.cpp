/*
 * Gathers a DrawLoopPayload piece by piece in _drawing and moves it into DrawLoopState once it is
 * ready. Enter starts a coroutine that loads the scene, sets up camera and HUD, tries up to twice
 * to get a session, and waits for a start advert if one is due. EnterAsync checks the visit's
 * token after these waits, since Exit may have run meanwhile and emptied _drawing. Whatever was
 * not handed over is closed and released in Exit.
 */
#include "Game/SoloDrawing/Flow/DrawBootstrapState.h"

#include "Engine/Base/Text.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Drawers/PixelLineDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Menu/GroupPreviewState.h"
#include "Game/DrawingLibrary/Packs/IAssetPackDeliveryService.h"
#include "Game/DrawingLibrary/Packs/IDrawingContentLocator.h"
#include "Game/GuidedDrawing/Session/GuidedDrawingSession.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/SoloDrawing/Controls/DrawHUD.h"
#include "Game/SoloDrawing/Easel/EaselBuilder.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"
#include "Game/SoloDrawing/Flow/DrawLoopState.h"

namespace quenrel {

DrawBootstrapState::DrawBootstrapState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                                       IDrawingFactory* drawingFactory, IDrawingContentLocator* drawingContentLocator,
                                       IAssetPackDeliveryService* assetPackDeliveryService, AdvertBreak* advertBreak,
                                       IRemoteConfigService* remoteConfigService, IProgressService* progressService,
                                       IAppLifecycleState* lifecycle, ILocalizationService* localizationService,
                                       ILocalizedTextApplier* localizedTextApplier, EaselBuilder* easelBuilder,
                                       IAppNotificationService* appNotificationService)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _uiFactory(uiFactory),
      _drawingFactory(drawingFactory),
      _drawingContentLocator(drawingContentLocator),
      _assetPackDeliveryService(assetPackDeliveryService),
      _advertBreak(advertBreak),
      _remoteConfigService(remoteConfigService),
      _progressService(progressService),
      _lifecycle(lifecycle),
      _localizationService(localizationService),
      _localizedTextApplier(localizedTextApplier),
      _easelBuilder(easelBuilder),
      _appNotificationService(appNotificationService) {}

void DrawBootstrapState::Enter(DrawStartContext context) {
    // Stored before the coroutine is made, because the first thing EnterAsync reads is the context
    // in _drawing.
    _drawing.Context = std::move(context);
    RunSafe(EnterAsync(_visit.Enter()), "[DrawBootstrapState]");
}

void DrawBootstrapState::Exit() {
    // Ends the visit first, so a coroutine that resumes later finds its token cancelled before it
    // touches the emptied payload.
    _visit.Exit();
    DrawLoopPayload abandoned = std::exchange(_drawing, {});  // empty after a hand-over
    // There is no HUD when the player leaves before SetUpScene has made one.
    if (abandoned.Hud) abandoned.Hud->Close();
    abandoned.Release(*_drawingFactory);
}

Task<> DrawBootstrapState::EnterAsync(CancelToken left) {
    if (!_drawing.Context.Item) {
        LogError("[DrawBootstrapState] EnterAsync got NULL DrawStartContext");
        _stateMachine->Enter<GroupPreviewState>();
        co_return;
    }
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::Game);
        if (left.IsCancelled()) co_return;
        SetUpScene();
        // A failed attempt logs and leaves GuidedDrawing null, which is what lets the loop go
        // round again: attempt 0 fails, attempt 1 runs, and at 2 the loop ends either way. If both
        // fail, the payload travels on without a session, and DrawLoopState::Enter turns it down
        // and goes to GroupPreviewState.
        for (int attempt = 0; attempt < 2 && !_drawing.GuidedDrawing; ++attempt) {
            co_await InitializeSceneObjectsSafeAsync(left);
            if (left.IsCancelled()) co_return;
        }
        co_await WaitStartAdIfNeeded(left);
        if (left.IsCancelled()) co_return;
        EnterLoop();
    } catch (const Cancelled&) {
    } catch (...) {
        LogException("[DrawBootstrapState] Preparing the drawing failed");
        // An error that surfaces after the player has left is only logged: another state is
        // current by then and must not be replaced.
        if (!left.IsCancelled()) _stateMachine->Enter<GroupPreviewState>();
    }
}

// --- the scene ----------------------------------------------------------------------------------------------------

void DrawBootstrapState::SetUpScene() {
    // When this fails no HUD is made. InitializeSceneObjectsSafeAsync checks for the camera
    // itself, and EnterLoop for the HUD, so both cope with a scene that was not set up.
    if (!_easelBuilder->Begin(_drawing, _drawing.Context.Neon())) {
        return LogError("[DrawBootstrapState] Main camera not found (tag MainCamera).");
    }
    _drawing.Hud = _uiFactory->CreateGameHUD();
    _drawing.Hud->Construct(_localizationService, _localizedTextApplier);
    // The overlay and the lock hold through loading and the advert, until EnterLoop takes both
    // away.
    _drawing.Hud->ShowBlockingOverlay(true);
    _drawing.Hud->Lock();
}

Task<> DrawBootstrapState::InitializeSceneObjectsSafeAsync(CancelToken left) {
    // Copies, because Exit may empty _drawing.Context during the waits below.
    const std::string groupId = _drawing.Context.GroupId, drawingId = _drawing.Context.DrawingId();
    if (!_drawing.Camera) {
        LogError("[DrawBootstrapState] camera is NULL");
        co_return;
    }
    const std::optional<DrawingContentRef> contentRef =
        _drawingContentLocator->TryResolveSinglePlayerDrawing(groupId, drawingId);
    if (!contentRef) {
        LogError("[DrawBootstrapState] Failed to resolve drawing content for groupId='" + groupId + "', drawingId='" +
                 drawingId + "'");
        co_return;
    }
    // False needs no more work here: either the visit is over, or the failure has been logged and
    // shown and the player sent back.
    if (!co_await EnsureDrawingContentAvailableAsync(*contentRef, left)) co_return;

    const Ref<GuidedDrawingSession> session =
        co_await _drawingFactory->CreateGuidedDrawingSessionAsync(*contentRef, {});
    if (left.IsCancelled()) {
        // The session arrived after Exit had run. It was not in _drawing yet, so Exit could not
        // release it and it has to be done here.
        _drawingFactory->ReleaseGuidedDrawingSession(session.Get());
    } else if (!session) {
        LogError("[DrawBootstrapState] CreateGuidedDrawingSessionAsync returned NULL for groupId='" + groupId +
                 "', drawingId='" + drawingId + "'");
    } else {
        _easelBuilder->Finish(_drawing, CreateLineDrawer(), *session, "DrawnStepsRoot", false);
    }
}

// Needs the camera and the input router in _drawing, so it can only run after EaselBuilder::Begin
// has succeeded. The drawer is returned by reference; this class keeps no pointer of its own to
// it.
ILineDrawer& DrawBootstrapState::CreateLineDrawer() {
    IInitializableLineDrawer* drawer = nullptr;
    if (_drawing.Context.Pixel()) {
        drawer = _drawingFactory->CreatePixelLineDrawer();
    } else {
        drawer = _drawingFactory->CreateMeshLineDrawer();
    }
    drawer->Initialize(_drawing.InputRouter.Get(), _drawing.Camera.Get());
    return *drawer;
}

// --- the drawing's file -------------------------------------------------------------------------------------------

Task<bool> DrawBootstrapState::EnsureDrawingContentAvailableAsync(DrawingContentRef contentRef, CancelToken left) {
    if (!contentRef.RequiresAssetPackDelivery()) co_return true;
    const bool isAvailable = co_await _assetPackDeliveryService->EnsureAvailableAsync(contentRef, left);
    // Checked before the result is looked at: a failure that comes in late must neither show a
    // banner nor change the state.
    if (left.IsCancelled()) co_return false;
    if (isAvailable) co_return true;
    LogError("[DrawBootstrapState] Asset pack delivery failed for groupId='" + contentRef.GroupId + "', drawingId='" +
             contentRef.DrawingId + "', pack='" + contentRef.AssetPackName + "'");
    ShowGroupDownloadFailedNotification(contentRef.GroupId);
    // Once this change of state has called Exit, the cancelled token ends the loop in EnterAsync,
    // so no second attempt follows.
    _stateMachine->Enter<GroupPreviewState>();
    co_return false;
}

// The key carries the group: "cats" gives "pad_download_failed:cats" and a blank id
// "pad_download_failed:unknown". Repeated failures of one group thus share a key, while those of
// another group have their own.
void DrawBootstrapState::ShowGroupDownloadFailedNotification(const std::string& groupId) {
    _appNotificationService->Enqueue({
        .DedupKey = "pad_download_failed:" + (IsBlank(groupId) ? "unknown" : groupId),
        .Type = AppNotificationType::Error,
        .Priority = AppNotificationPriority::High,
        .TitleKey = LocKeys::Common::CategoryDownloadFailed,
        .TitleFallback = "Couldn't download drawing",
        .ShowTimeOverride = 3.0f,
    });
}

// --- the advert ---------------------------------------------------------------------------------------------------

// The very first drawing begins without an advert.
Task<> DrawBootstrapState::WaitStartAdIfNeeded(CancelToken left) {
    // With the default of 1, a count of 0 returns here and a count of 1 goes on to the advert. A
    // larger configured value puts it off for more drawings.
    if (_progressService->GetCompletedDrawingsCount() < _remoteConfigService->GetInt("StartAdThreshold", 1)) co_return;
    do {
        // Gives up at least one frame per round, so the loop cannot spin within a single frame
        // when the calls below finish at once.
        co_await NextFrame{};
        co_await _advertBreak->WaitForPlayerAsync(left);
        // False ends the wait without another try; only an advert that was shown gets to the check
        // of the player's presence.
        if (!co_await _advertBreak->ShowAsync(InterstitialSlot::Start, left)) co_return;
    } while (!_lifecycle->IsPlayerWithUs());  // one that ended while the player was away gets another chance
}

void DrawBootstrapState::EnterLoop() {
    if (_drawing.Hud) {
        _drawing.Hud->ShowBlockingOverlay(false);
        _drawing.Hud->Unlock();
    }
    // The exchange empties _drawing while the argument is being built, before the state machine
    // can call Exit. Exit then finds nothing to close or release, and the next state alone is
    // responsible for the drawing.
    _stateMachine->Enter<DrawLoopState>(std::exchange(_drawing, {}));
}

}  // namespace quenrel

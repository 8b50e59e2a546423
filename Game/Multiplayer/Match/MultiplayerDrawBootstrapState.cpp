/*
 * Builds up a ghost match in one coroutine and hands it to the drawing loop. The steps fill
 * `_match` in turn: scene and easel, HUD, the player's drawing, then the ghosts, with an advert
 * perhaps shown before the recordings are loaded. The token `left` stands for the current visit
 * and is checked after waits, because leaving empties `_match`. A step that cannot go on calls
 * GiveUp, which queues a banner and switches to the list.
 */
#include "Game/Multiplayer/Match/MultiplayerDrawBootstrapState.h"

#include <fmt/format.h>

#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/DrawScripts/Drawers/LineMeshDrawer.h"
#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/GhostLoader.h"
#include "Game/Multiplayer/Match/MultiplayerDrawLoopState.h"
#include "Game/Multiplayer/Match/StartFailureBanners.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/SoloDrawing/Easel/EaselBuilder.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

namespace {

constexpr double kBootstrapExitUnlockDelaySec = 5;
const std::string kTag = "[MultiplayerDrawBootstrapState] ";

}  // namespace

void MultiplayerDrawBootstrapState::Enter(MultiplayerEntryPayload payload) {
    // The payload has to be in place before the coroutine starts, since the steps read it from
    // `_match`.
    _match.EntryPayload = std::move(payload);
    RunSafe(EnterAsync(_visit.Enter()), kTag);
}

void MultiplayerDrawBootstrapState::Exit() {
    _visit.Exit();
    // The member is emptied first and the old contents are then abandoned, so whatever had been
    // prepared for an unfinished match is dealt with here.
    std::exchange(_match, {}).Abandon(*_drawingFactory);  // empty after a hand-over
}

Task<> MultiplayerDrawBootstrapState::EnterAsync(CancelToken left) {
    try {
        co_await _sceneLoader->LoadAsync(SceneEnum::MultiplayerGame);
        left.ThrowIfCancelled();
        SetUpScene(left);
        // SetUpScene returns normally even after giving up, so without this check the advert and
        // the loading would follow a failed start.
        left.ThrowIfCancelled();  // it may have given up
        co_await ShowStartAdIfDueAsync(left);
        co_await _advertBreak->WaitForPlayerAsync(left);
        left.ThrowIfCancelled();
        co_await LoadRemoteAndEnterLoopAsync(left);
    } catch (const Cancelled&) {
    } catch (...) {
        LogException(kTag + "Preparing the match failed");
        // An error that turns up after the player has left is logged, but it must not raise a
        // banner or switch the state under whatever runs by then.
        if (!left.IsCancelled()) GiveUp(SomethingWentWrong("mp:enter_exception"));
    }
}

void MultiplayerDrawBootstrapState::GiveUp(AppNotification banner) {
    _appNotificationService->Enqueue(std::move(banner));
    _stateMachine->Enter<MultiplayerListState>();
}

// --- the scene ----------------------------------------------------------------------------------------------------

void MultiplayerDrawBootstrapState::SetUpScene(CancelToken left) {
    const MultiplayerDrawingConfig* drawing = _match.EntryPayload.drawingConfig;
    // The drawing is tested for null here because the payload is validated only in the next step.
    if (!_easelBuilder->Begin(_match, drawing && drawing->neon)) return GiveUp(FailedToStart("mp:no_camera"));
    if (!CheckPayloadValidity()) return GiveUp(SomethingWentWrong("mp:bad_payload"));
    if (!SetupGameUI(left)) return GiveUp(FailedToStart("mp:no_hud"));
    PrepareLocalDrawing();
    _match.Hud->ConfigureBrushDropdown(_match.IsBrushDropdownAllowed(), LineDrawnType::Fill, _brushHudService);
}

bool MultiplayerDrawBootstrapState::CheckPayloadValidity() const {
    const MultiplayerDrawingConfig* drawing = _match.EntryPayload.drawingConfig;
    const int part = _match.EntryPayload.localPartIndex;
    if (!drawing) {
        LogError(kTag + "Payload or drawing config is null.");
        return false;
    }
    // Parts count from 0, so with totalParts 4 the last valid index is 3, and with totalParts 0 no
    // index passes.
    if (part < 0 || part >= drawing->totalParts) {
        LogError(kTag + fmt::format("Invalid localPartIndex={} for drawing '{}' with totalParts={}", part,
                                    drawing->drawingId, drawing->totalParts));
        return false;
    }
    return true;
}

bool MultiplayerDrawBootstrapState::SetupGameUI(CancelToken left) {
    // A missing template becomes `false` and so the "mp:no_hud" banner. Other exceptions pass
    // through to EnterAsync, which gives up with "mp:enter_exception".
    try {
        _match.Hud = _uiFactory->CreateMultiplayerHUD();
    } catch (const MissingTemplate&) {
        LogError(kTag + "Failed to create Multiplayer HUD");
        return false;
    }
    MultiplayerDrawHUD& hud = *_match.Hud;
    hud.Init(_localizationService, _localizedTextApplier);
    hud.StartLoadingAnimation();
    // This state does not unlock the tools again. The menu opens after the delay below or once the
    // ghosts are ready, whichever comes first.
    hud.SetToolsInteractable(false);
    hud.SetMenuInteractable(false);
    hud.MenuButtonClick.Subscribe(this, [this, left] {
        if (!left.IsCancelled()) _stateMachine->Enter<MultiplayerListState>();
    });
    // Runs beside the loading, so a slow download cannot keep the player locked in.
    RunSafe(UnlockMenuAfterDelayAsync(left), kTag + "UnlockMenuAfterDelayAsync");
    _match.EmojiEffects = _uiFactory->CreateEmojiEffectsHud();
    return true;
}

Task<> MultiplayerDrawBootstrapState::UnlockMenuAfterDelayAsync(CancelToken left) {
    co_await Delay(kBootstrapExitUnlockDelaySec, left);
    // The HUD is tested too, because a hand-over or Exit during the delay leaves `_match` empty.
    if (!left.IsCancelled() && _match.Hud) _match.Hud->SetMenuInteractable(true);
}

// Without the player's part the match goes on all the same: the ghosts draw, and the menu leads away.
void MultiplayerDrawBootstrapState::PrepareLocalDrawing() {
    const std::string& drawingId = _match.EntryPayload.drawingConfig->drawingId;
    const int part = _match.EntryPayload.localPartIndex;
    LineMeshDrawer* drawer = nullptr;
    try {
        drawer = _drawingFactory->CreateMeshLineDrawer();
    } catch (const MissingTemplate&) {
        return LogError(kTag + "Failed to create line drawer.");
    }
    GuidedDrawingSession* session = _drawingFactory->CreateMultiplayerGuidedDrawingSession(drawingId, part);
    // Here failure shows as null and not as an exception. Returning before Finish leaves the easel
    // without a drawing for the player.
    if (!session) return LogError(kTag + "Failed to create multiplayer guided drawing session.");
    drawer->Initialize(_match.InputRouter.Get(), _match.Camera.Get());
    // Drawing "WaterAndFire" with part 2 gets the root "MultiplayerDrawnStepsRoot_WaterAndFire_2".
    _easelBuilder->Finish(_match, *drawer, *session, fmt::format("MultiplayerDrawnStepsRoot_{}_{}", drawingId, part),
                          true);
}

// --- the advert and the opponents ---------------------------------------------------------------------------------

// The very first drawing begins without one.
Task<> MultiplayerDrawBootstrapState::ShowStartAdIfDueAsync(CancelToken left) {
    // With a threshold of 1, a count of 0 skips the advert and a count of 1 shows it.
    if (_progressService->GetCompletedDrawingsCount() < _remoteConfigService->GetInt("StartAdThreshold", 1)) co_return;
    co_await NextFrame{};
    co_await _advertBreak->ShowAsync(InterstitialSlot::Start, left);
}

Task<> MultiplayerDrawBootstrapState::LoadRemoteAndEnterLoopAsync(CancelToken left) {
    std::vector<GhostRecording> recordings = co_await _ghostLoader->LoadAsync(_match.EntryPayload, left);
    // If the player left during the loading, Exit has emptied `_match`, and the lines below would
    // reach for a HUD that is no longer there.
    left.ThrowIfCancelled();
    _match.GhostOpponents = _ghostLoader->CreateGhosts(std::move(recordings), _match.EmojiEffects.Get());
    // The HUD passes to the next state, so this state's handler has to come off before the
    // hand-over.
    _match.Hud->MenuButtonClick.UnsubscribeAll(this);
    _match.Hud->SetMenuInteractable(true);
    // The exchange empties `_match` before the state machine is called, so Exit finds nothing to
    // abandon and the match lives on in the loop state.
    _stateMachine->Enter<MultiplayerDrawLoopState>(std::exchange(_match, {}));
}

}  // namespace quenrel

#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerBootstrapState.h"

#include <fmt/format.h>

#include "Game/DrawScripts/Input/InputRouter.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Banners/IAppNotificationService.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/Hud/EmojiRainSpawner.h"
#include "Game/Multiplayer/Hud/MultiplayerDrawHUD.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/Multiplayer/Match/StartFailureBanners.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RealtimeLineMeshDrawer.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/PartAndWayBack.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerDrawLoopState.h"
#include "Game/SoloDrawing/Easel/EaselBuilder.h"
#include "Game/SoloDrawing/Easel/IDrawingFactory.h"

namespace quenrel {

namespace {

const std::string kTag = "[RT Bootstrap] ";

AppNotification NoRoom() {
    return ErrorBanner("rt:no_room", LocKeys::Multiplayer::ErrorConnectionIssue, "Connection issue. Please try again.");
}
AppNotification FailedToLoad(const char* dedupKey) {
    return ErrorBanner(dedupKey, LocKeys::Multiplayer::ErrorLoadDrawing, "Failed to load drawing. Please try again.");
}

}  // namespace

void RealtimeMultiplayerBootstrapState::Enter(RealtimeMultiplayerPayload payload) {
    _match.EntryPayload = std::move(payload);
    RunSafe(EnterAsync(_visit.Enter()), kTag);
}

void RealtimeMultiplayerBootstrapState::Exit() {
    _visit.Exit();
    std::exchange(_match, {}).Abandon(*_drawingFactory);  // empty after a hand-over
}

Task<> RealtimeMultiplayerBootstrapState::EnterAsync(CancelToken left) {
    try {
        _realtime->SetNetworkingEnabled(true);
        co_await _sceneLoader->LoadAsync(SceneEnum::RealtimeMultiplayerGame);
        if (!left.IsCancelled()) PrepareAndEnterLoop();
    } catch (...) {
        LogException(kTag + "Preparing the match failed");
        if (!left.IsCancelled()) AbortBootstrapAndReturnToList(SomethingWentWrong("rt:enter_exception"));
    }
}

// In one go, so that nothing can happen in the room between a look at it and the loop's listening to it.
void RealtimeMultiplayerBootstrapState::PrepareAndEnterLoop() {
    const MultiplayerDrawingConfig* drawing = _match.EntryPayload.DrawingConfig;
    const auto fail = [this](const char* why, AppNotification banner) {
        LogError(kTag + why);
        AbortBootstrapAndReturnToList(std::move(banner));
    };
    if (!_realtime->CurrentRoom()) {
        LogWarning(kTag + "room or local player is null");
        return AbortBootstrapAndReturnToList(NoRoom());
    }
    if (!_easelBuilder->Begin(_match, drawing && drawing->neon)) {
        return fail("Failed to resolve gameplay camera.", FailedToStart("rt:no_camera"));
    }
    if (!TakeSeat()) return fail("Failed to resolve part index", FailedToLoad("rt:partidx_fail"));
    if (!PrepareGameplayObjectsAndPrewarm()) {
        return fail("Failed to create GuidedDrawingSession.", FailedToLoad("rt:no_session"));
    }
    InitHUD();
    CreateRemoteVisualizers();
    _stateMachine->Enter<RealtimeMultiplayerDrawLoopState>(std::exchange(_match, {}));
}

bool RealtimeMultiplayerBootstrapState::TakeSeat() {
    const std::optional<RealtimeLobbyRecoverySession> session = _lobbyRecovery->TryPeek();
    const std::optional<int> part = ResolvePartIndex(_match.EntryPayload, session, *_realtime);
    if (!part) return false;
    _match.EntryPayload.EntryPayload.localPartIndex = *part;
    _match.WayBack = BuildLobbyPayloadForGameplayExit(_match.EntryPayload, session, *_realtime);
    const std::string& ticket = _realtime->Ticket();
    _match.IsRejoin = !ticket.empty() && _progressMemory->Ticket == ticket;
    if (!_match.IsRejoin) _progressMemory->GiveUp();  // whatever match that was
    _progressMemory->Ticket = ticket;
    return true;
}

bool RealtimeMultiplayerBootstrapState::PrepareGameplayObjectsAndPrewarm() {
    const std::string& drawingId = _match.EntryPayload.DrawingConfig->drawingId;
    const int part = _match.EntryPayload.EntryPayload.localPartIndex;
    RealtimeLineMeshDrawer* drawer = _drawingFactory->CreateRealtimeLineMeshDrawer();
    GuidedDrawingSession* session = _drawingFactory->CreateMultiplayerGuidedDrawingSession(drawingId, part);
    if (!session) return false;
    drawer->Initialize(_match.InputRouter.Get(), _match.Camera.Get(), _realtime);
    _easelBuilder->Finish(_match, *drawer, *session, fmt::format("RealtimeDrawnStepsRoot_{}_{}", drawingId, part),
                          false);
    return true;
}

void RealtimeMultiplayerBootstrapState::InitHUD() {
    _match.Hud = _uiFactory->CreateMultiplayerHUD();
    _match.Hud->Init(_localizationService, _localizedTextApplier);
    const std::string& name = _realtime->LocalPlayer().NickName;
    _match.Hud->SetLocalPlayerName(name.empty() ? "You" : name);
    _match.Hud->UpdateDrawingProgress(0);
    _match.EmojiEffects = _uiFactory->CreateEmojiEffectsHud();
}

void RealtimeMultiplayerBootstrapState::CreateRemoteVisualizers() {
    const auto makeDisplay = [this] {
        RemoteLineVisualizer* display = _drawingFactory->CreateRemoteLineVisualizer();
        display->Construct(_playbackService, _lineTypeSettingsService);
        return display;
    };
    _match.Remotes = std::make_unique<RealtimeOpponents>(*_realtime, *_progressMemory, makeDisplay);
}

void RealtimeMultiplayerBootstrapState::AbortBootstrapAndReturnToList(AppNotification banner) {
    _progressMemory->GiveUp();
    _appNotificationService->Enqueue(std::move(banner));
    _realtime->SetNetworkingEnabled(false);
    _stateMachine->Enter<MultiplayerListState>();
}

}  // namespace quenrel

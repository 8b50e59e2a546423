/*
 * Runs the lobby from the moment a room is opened until the player goes into the match or
 * elsewhere. Enter hands the payload to the shared room object, and EnterAsync loads the scene,
 * opens the screen and only then subscribes to view and network events. The main button follows
 * Stage(), which is worked out anew from the room, the starter and the reconnector rather than
 * stored. Readiness changes lead to the starter, lost connections to the reconnector, and both
 * report back through events. Exit undoes this, and _goesToMatch decides whether the room is left
 * as well.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"

#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyInvitations.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/LobbyScreen.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/ReadyMarks.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Match/RealtimeMultiplayerBootstrapState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace Keys = LocKeys::MultiplayerRoom;
using Lobby = RealtimeMultiplayerLobbyState;

RealtimeMultiplayerLobbyState::RealtimeMultiplayerLobbyState(StateMachine* stateMachine, ISceneLoader* sceneLoader,
                                                             IAvatarService* avatars,
                                                             IRealtimeMultiplayerService* realtime, RoomClient* client,
                                                             KnownRoom* room, LobbyScreen* screen,
                                                             LobbyInvitations* invitations)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _avatars(avatars),
      _realtime(realtime),
      _client(client),
      _room(room),
      _screen(screen),
      _invitations(invitations) {
    _starter.Ended.Subscribe(this, &Lobby::OnStartEnded);
    _reconnector.Rejoined.Subscribe(this, &Lobby::OnRejoined);
    _reconnector.Failed.Subscribe(this, &Lobby::OnConnectionFailed);
}

void Lobby::Enter(MultiplayerLobbyPayload payload) {
    _room->Open(std::move(payload));
    _room->ResolveForcedDrawingIfNeeded();  // who came by the room's name may have chosen another
    _room->RememberPlayers();               // the connection may break while the scene loads
    RunSafe(EnterAsync(_visit.Enter()), "[MultiplayerLobbyState] Entering the lobby");
}

// The starter and the reconnector are stopped and the events dropped before LeaveRoom, so that the
// player's own leaving isn't taken for a lost connection. The screen is closed after Unsubscribe,
// which still needs the view, and the room last, as LeaveRoom asks it whether the player is
// joined.
void Lobby::Exit() {
    _visit.Exit();
    _starter.Cancel();
    _reconnector.StopWatching();
    _invitations->Close();
    Unsubscribe();
    if (!std::exchange(_goesToMatch, false)) LeaveRoom();
    _screen->Close();
    _room->Close();
}

Task<> Lobby::EnterAsync(CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::Room);
    co_await WhenAny(_avatars->InitializeAsync(left));  // however it ends: one can play without an avatar
    // Loading the scene isn't given the token, so a player who has left meanwhile is noticed here,
    // before networking is switched on and anything is subscribed.
    if (left.IsCancelled()) co_return;
    _realtime->SetNetworkingEnabled(true);
    _realtime->Initialize("");
    try {
        _screen->Open();
    } catch (...) {
        LogException("[MultiplayerLobbyState] Failed to create MultiplayerRoomMediator.");
        co_return EndRealtimeSessionAndGoBack();
    }
    Subscribe();
    _invitations->Open();
    _reconnector.Watch();
    // A connection that broke before Watch() raised nothing that this lobby could hear, so the
    // room is asked once by hand. A lobby opened for a lost match comes in this way too.
    if (!_room->IsJoined()) _room->NoteLost();
    PresentLobby();
    TryEnterGameIfGo();
}

void Lobby::Subscribe() {
    MultiplayerRoomMediator* view = _screen->View();
    view->OnStartClicked.Subscribe(this, &Lobby::HandleMainButtonClicked);
    view->OnLeave.Subscribe(this, &Lobby::HandleLeaveClicked);
    view->OnCancel.Subscribe(this, &Lobby::HandleLeaveClicked);
    _realtime->OnPlayerEnteredRoomEvent.Subscribe(this, &Lobby::OnPlayerEntered);
    _realtime->OnPlayerLeftRoomEvent.Subscribe(this, &Lobby::OnPlayerLeft);
    _realtime->OnPlayerPropsUpdated.Subscribe(this, &Lobby::OnPlayerPropsUpdated);
    _realtime->OnRoomGoFlagChanged.Subscribe(this, &Lobby::OnRoomGoChanged);
    _realtime->OnRoomPropsUpdated.Subscribe(this, [this] { _starter.AcceptPartAssignmentSoon(); });
}

void Lobby::Unsubscribe() {
    _realtime->OnPlayerEnteredRoomEvent.UnsubscribeAll(this);
    _realtime->OnPlayerLeftRoomEvent.UnsubscribeAll(this);
    _realtime->OnPlayerPropsUpdated.UnsubscribeAll(this);
    _realtime->OnRoomGoFlagChanged.UnsubscribeAll(this);
    _realtime->OnRoomPropsUpdated.UnsubscribeAll(this);
    if (MultiplayerRoomMediator* view = _screen->View()) {  // it stays until the next scene is there
        view->OnStartClicked.UnsubscribeAll(this);
        view->OnLeave.UnsubscribeAll(this);
        view->OnCancel.UnsubscribeAll(this);
    }
}

// --- what is shown ---------------------------------------------------------------------------------------------------

LobbyStage Lobby::Stage() const {
    // The order matters. A rejoin comes first, as the player isn't in the room yet and would
    // otherwise read as Lost. Only a master's starter becomes active, so the others reach Starting
    // by the last line, once every mark stands.
    if (_reconnector.IsJoining()) return LobbyStage::Reconnecting;
    if (!_room->IsJoined()) return LobbyStage::Lost;
    if (_starter.IsStarting()) return LobbyStage::Starting;
    if (_room->IsStarted()) return LobbyStage::Started;
    if (_room->PlayerCount() < 2) return LobbyStage::Alone;
    if (!IsReady(_client->LocalPlayer())) return LobbyStage::NotReady;
    return AllPlayersReadyAndCountOk(*_client) ? LobbyStage::Starting : LobbyStage::OthersNotReady;
}

void Lobby::PresentLobby() {
    _screen->ShowRoom(_invitations->BuildShareLinkIfPossible());
    RedrawPlayers();
    UpdateMainButtonUI();
}

void Lobby::RedrawPlayers() {
    _room->RememberPlayers();
    _screen->ShowPlayers();
}

void Lobby::UpdateMainButtonUI() { _screen->ShowStage(Stage()); }

// The server echoes all that we write. That must not wipe "Opponent left" or an error off the status line unread.
void Lobby::UpdateMainButtonUIIfChanged() {
    if (_screen->ShownStage() != Stage()) UpdateMainButtonUI();
}

void Lobby::ShowNeedTwoPlayers() {
    // A new stage writes over the status line, so the error goes up after it. OnPlayerLeft and
    // OnStartEnded keep the same order.
    UpdateMainButtonUI();
    _screen->ShowError({Keys::ErrorNeed2Players, "Need 2 players to start"});
}

// --- what the player does --------------------------------------------------------------------------------------------

void Lobby::HandleMainButtonClicked() {
    switch (Stage()) {
        case LobbyStage::Lost:
            _screen->ShowStage(LobbyStage::Reconnecting);
            _screen->ShowBusy({Keys::StatusReconnecting, "Reconnecting..."});
            return _reconnector.TryReconnectToRoom();
        case LobbyStage::Started:
            return SwitchToRealtimeState();
        case LobbyStage::Alone:
            return ShowNeedTwoPlayers();
        case LobbyStage::NotReady:
            // If this was the last mark missing and the player is the master, the start can begin
            // from here. Otherwise the master learns of it through OnPlayerPropsUpdated and starts
            // from TakeInPropsAsync.
            SetLocalReady(*_client, true);
            UpdateMainButtonUI();
            return _starter.TryAutoStartIfAllReady();
        case LobbyStage::Reconnecting:
        case LobbyStage::OthersNotReady:
        case LobbyStage::Starting:
            return;
    }
}

void Lobby::HandleLeaveClicked() {
    const MultiplayerEntryPayload& entry = _room->Facts.EntryPayload;
    // Who has followed a link may not have chosen any.
    const MultiplayerDrawingConfig* chosen = entry.drawingConfig ? entry.drawingConfig : _room->Drawing();
    _stateMachine->Enter<MultiplayerCreateOrJoinRoomState>(
        MultiplayerEntryPayload{chosen, "", "", entry.desiredPlayers, entry.localPartIndex, true});
}

// --- what happens in the room ----------------------------------------------------------------------------------------

void Lobby::OnPlayerEntered(const RealtimePlayer&) { OnPlayersChanged(); }

void Lobby::OnPlayerLeft(const RealtimePlayer&) {
    OnPlayersChanged();
    _screen->ShowStatus({Keys::StatusOpponentLeftWaiting, "Opponent left. Waiting for players..."});
}

// One was ready to play with those who were there. A new master, too, begins with nobody ready.
void Lobby::OnPlayersChanged() {
    // Each client takes back only its own mark, and those already in the room do so when they hear
    // of the change. With two ready players and a third coming in, both go back to NotReady, and
    // the start then needs three marks. Once the match has started the marks are left alone.
    if (!_room->IsStarted()) {
        _starter.Cancel();
        SetLocalReady(*_client, false);
    }
    RedrawPlayers();
    UpdateMainButtonUI();
}

void Lobby::OnPlayerPropsUpdated(const RealtimePlayer&) {
    if (!std::exchange(_arePropsNew, true)) RunSafe(TakeInPropsAsync(_visit.Token()), "Showing the players");
}

// Once a frame, however often a member changes them.
Task<> Lobby::TakeInPropsAsync(CancelToken left) {
    co_await NextFrame{};
    // Lowered before the check for having left: if it stayed up, the next visit would never
    // schedule another redraw, as OnPlayerPropsUpdated does so only while it is down.
    _arePropsNew = false;
    if (left.IsCancelled()) co_return;
    RedrawPlayers();
    UpdateMainButtonUIIfChanged();
    _starter.TryAutoStartIfAllReady();
}

void Lobby::OnRoomGoChanged() {
    // A player who is to stay sees only the button change and goes in by pressing it, through the
    // Started stage.
    if (_room->IsStarted() && !_room->Facts.StayInLobbyIfStarted) return SwitchToRealtimeState();
    UpdateMainButtonUIIfChanged();
}

void Lobby::OnStartEnded(MatchStarter::Outcome outcome) {
    if (outcome != MatchStarter::Outcome::Started) {
        UpdateMainButtonUI();
        if (outcome == MatchStarter::Outcome::Failed) _screen->ShowConnectionIssue();
        return;
    }
    _room->Facts.StayInLobbyIfStarted = false;
    _screen->View()->SetShareLink("");
    TryEnterGameIfGo();
}

void Lobby::OnRejoined() {
    _screen->HideBusy();
    SetLocalReady(*_client, false);
    _starter.AcceptPartAssignment();
    PresentLobby();
    // Whoever has come back goes straight into a running match; StayInLobbyIfStarted isn't asked
    // here, unlike in TryEnterGameIfGo.
    if (_room->IsStarted()) SwitchToRealtimeState();
}

void Lobby::OnConnectionFailed(RoomReconnector::Failure failure) {
    _starter.Cancel();
    _screen->HideBusy();
    // Not RedrawPlayers, which would first remember whoever is in the room now; the list from
    // before the break is to stay as it was.
    _screen->ShowPlayers();
    UpdateMainButtonUI();
    if (failure == RoomReconnector::Failure::Connection) return _screen->ShowConnectionIssue();
    _screen->ShowError({Keys::ErrorRoomNotFoundTryInvite, "Room not found. Try using the invite link/code."});
}

// --- the ways out ----------------------------------------------------------------------------------------------------

void Lobby::TryEnterGameIfGo() {
    if (!_room->IsStarted() || _room->Facts.StayInLobbyIfStarted) return;
    if (_room->PlayerCount() > 1) return SwitchToRealtimeState();
    // Started, but with nobody else there: the go is taken back and the room opened again, so that
    // others can join and the match can be started anew.
    _realtime->SetRoomGo(false);
    _realtime->ReopenRoom();
    ShowNeedTwoPlayers();
}

void Lobby::SwitchToRealtimeState() {
    MultiplayerLobbyPayload& facts = _room->Facts;
    _room->ResolveForcedDrawingIfNeeded();
    facts.EntryPayload.localPartIndex = _starter.ResolveStableLocalPartIndex();
    _room->SaveRecoverySession();
    // Must be up before Enter, or Exit would call LeaveRoom and forget the recovery session that
    // was saved a moment ago.
    _goesToMatch = true;
    _stateMachine->Enter<RealtimeMultiplayerBootstrapState>(
        RealtimeMultiplayerPayload{_room->Name(), static_cast<uint8_t>(facts.MaxPlayers), facts.Password,
                                   _room->Drawing(), RoomJoinMode::Join, facts.EntryPayload});
}

// Also when a link leads the player elsewhere: the others would wait for ever for one who is only seemingly there.
void Lobby::LeaveRoom() {
    _room->ForgetRecovery();
    if (_room->IsJoined()) {
        _realtime->LeaveRoom();
    } else {
        _realtime->SetNetworkingEnabled(false);  // or a rejoin that is under way would pull the player back in
    }
}

void Lobby::EndRealtimeSessionAndGoBack() {
    // Comes into play when the screen could not be built. Nothing from the view or the service is
    // subscribed at that point, so there is only networking to switch off before the list opens.
    _realtime->SetNetworkingEnabled(false);
    _stateMachine->Enter<MultiplayerListState>();
}

}  // namespace quenrel

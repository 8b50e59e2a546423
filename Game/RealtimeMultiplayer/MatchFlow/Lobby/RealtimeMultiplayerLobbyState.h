/*
 * Declares a state that borrows its services as plain pointers, while the starter and the
 * reconnector are its own members and live on from one visit to the next. Enter begins a visit and
 * Exit ends it; the coroutines in between carry the visit's token and check it after waiting. The
 * handlers are bound to the view, the service, the starter and the reconnector.
 */
#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MatchStarter.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MultiplayerLobbyPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RoomReconnector.h"

namespace quenrel {

class IAvatarService;
class ISceneLoader;
class LobbyInvitations;
class LobbyScreen;
class StateMachine;
struct RealtimePlayer;
// Named here without its values, which a scoped enum allows since its underlying type is int
// unless told otherwise.
enum class LobbyStage;

// Waiting in a room until all are ready. It is also where a match ends up that has lost its connection, and from where
// the player gets back into it.
class RealtimeMultiplayerLobbyState : public IPayloadedState<MultiplayerLobbyPayload> {
public:
    RealtimeMultiplayerLobbyState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IAvatarService* avatars,
                                  IRealtimeMultiplayerService* realtime, RoomClient* client, KnownRoom* room,
                                  LobbyScreen* screen, LobbyInvitations* invitations);

    void Enter(MultiplayerLobbyPayload payload) override;
    void Exit() override;

private:
    Task<> EnterAsync(CancelToken left);
    void Subscribe();
    void Unsubscribe();

    LobbyStage Stage() const;
    void PresentLobby();
    void RedrawPlayers();
    void UpdateMainButtonUI();
    void UpdateMainButtonUIIfChanged();

    void HandleMainButtonClicked();
    void HandleLeaveClicked();
    void OnPlayerEntered(const RealtimePlayer& player);
    void OnPlayerLeft(const RealtimePlayer& player);
    void OnPlayersChanged();
    void OnPlayerPropsUpdated(const RealtimePlayer& player);
    Task<> TakeInPropsAsync(CancelToken left);
    void OnRoomGoChanged();
    void OnStartEnded(MatchStarter::Outcome outcome);
    void OnRejoined();
    void OnConnectionFailed(RoomReconnector::Failure failure);

    void TryEnterGameIfGo();
    void SwitchToRealtimeState();
    void LeaveRoom();
    void EndRealtimeSessionAndGoBack();
    void ShowNeedTwoPlayers();

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IAvatarService* _avatars;
    IRealtimeMultiplayerService* _realtime;
    RoomClient* _client;
    KnownRoom* _room;
    LobbyScreen* _screen;
    LobbyInvitations* _invitations;

    EnterVersion _visit;
    bool _arePropsNew = false;
    // Raised by SwitchToRealtimeState and lowered by the Exit that follows, so that it spares the
    // room for one exit alone.
    bool _goesToMatch = false;
    // Both are built from the pointers above, so they must stay declared after them: members are
    // initialised in the order of declaration.
    MatchStarter _starter{_realtime, _client, _room};
    RoomReconnector _reconnector{_realtime, _room};
};

}  // namespace quenrel

/*
 * Takes a player from the entry forms into a room's lobby, or back to the forms with a reason.
 * Enter and Exit bound a visit, which keeps its payload and latest request. The region search, the
 * requests and the consent for public rooms are held by value and declared after the service
 * pointers, so they are constructed after them. The longer steps are tasks that take a
 * CancelToken, so that leaving or cancelling can end them.
 */
#pragma once

#include "Game/Infrastructure/States/EnterVersion.h"
#include "Game/Infrastructure/States/IState.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/PublicRoomsConsent.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomRequests.h"
#include "Game/RealtimeMultiplayer/Networking/Client/ClientState.h"

namespace quenrel {

class AdvertBreak;
class IAvatarService;
class ILocalizedTextApplier;
class IMultiplayerDrawingPresentationService;
class ISceneLoader;
class IUIFactory;
class MultiplayerRoomMediator;
class OwnServerHint;
class StateMachine;
struct MultiplayerLobbyPayload;

// The forms to create a room or to join one. With an invite code it joins at once. Whoever gets into a room goes on to
// its lobby; whoever doesn't gets the forms back, and is told why.
class MultiplayerCreateOrJoinRoomState : public IPayloadedState<MultiplayerEntryPayload> {
public:
    MultiplayerCreateOrJoinRoomState(StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory,
                                     IRealtimeMultiplayerService* realtime, AdvertBreak* advertBreak,
                                     IProfileService* profileService, ILocalizationService* localization,
                                     ILocalizedTextApplier* textApplier, IAppLifecycleState* lifecycle,
                                     IDialogService* dialogService,
                                     IMultiplayerDrawingPresentationService* presentation,
                                     IAvatarService* avatarService, OwnServerHint* ownServerHint);

    void Enter(MultiplayerEntryPayload payload) override;
    void Exit() override;

private:
    Task<> EnterAsync(bool showAdvert, CancelToken left);
    bool ShowScreen();
    void Listen();
    // The tests fix the timing: an advert is asked for after a second on the screen, once in a
    // visit. A cancel or a loss of focus before that means none is asked for.
    Task<> ShowEnterAdAsync(CancelToken left);

    void HandleCreateRoom(const std::string& roomName, int maxPlayers, const std::string& password, bool isPublic,
                          bool forceSameDrawing);
    // One field serves both kinds of input: "Tigers" is a room name, looked for in several
    // regions, while "eu|Tigers|0" is an invite code.
    void HandleJoinRoom(const std::string& roomCodeOrInvite, const std::string& password);
    void Begin(RoomRequest request, const std::string& status);
    Task<> RunRequestAsync(CancelToken givenUp);
    // The moment matters: during a scan it leads back to the list, but once the room has been
    // entered it leaves that room and the forms stay.
    void HandleCancel();
    void ReturnToList();

    Task<> EnterLobbyAsync(CancelToken givenUp);
    MultiplayerLobbyPayload BuildLobbyPayloadFromCurrentRoom() const;
    void OnLeftRoom();
    // A disconnect during the enter advert isn't shown on the panel; a later one is.
    void OnDisconnected(DisconnectCause cause);

    void ShowPanel();
    void ShowCreateJoinError(const std::string& message);
    void ApplyRegionsToUI();
    std::string DrawingId() const;

    StateMachine* _stateMachine;
    ISceneLoader* _sceneLoader;
    IUIFactory* _uiFactory;
    IRealtimeMultiplayerService* _realtime;
    AdvertBreak* _advertBreak;
    IProfileService* _profileService;
    ILocalizationService* _localization;
    ILocalizedTextApplier* _textApplier;
    IDialogService* _dialogService;
    IMultiplayerDrawingPresentationService* _presentation;
    IAvatarService* _avatarService;
    OwnServerHint* _ownServerHint;
    RegionFinder _regions;
    RoomRequests _requests;
    PublicRoomsConsent _consent;

    EnterVersion _visit;
    EnterVersion _waitingForJoin;  // lasts while a request runs, or the step into the lobby
    MultiplayerEntryPayload _payload;
    Ref<MultiplayerRoomMediator> _mediator;
    std::optional<RoomRequest> _request;  // the latest of this visit
    bool _leaving = false;                // a room, after Cancel
    bool _enterAdShowing = false;
};

}  // namespace quenrel

#include "Game/RealtimeMultiplayer/MatchFlow/Entry/MultiplayerCreateOrJoinRoomState.h"

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Game/Achievement/Player/IProfileService.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/DrawingLibrary/Catalogue/IDrawingDataService.h"
#include "Game/Infrastructure/Assets/ISceneLoader.h"
#include "Game/Infrastructure/Dialogs/IDialogService.h"
#include "Game/Infrastructure/Localization/LocKeys.h"
#include "Game/Infrastructure/States/StateMachine.h"
#include "Game/Infrastructure/Widgets/IUIFactory.h"
#include "Game/Multiplayer/List/MultiplayerListState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RealtimeMultiplayerLobbyState.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/IMultiplayerDrawingPresentationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Room/MultiplayerRoomMediator.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"
#include "Game/Services/Adverts/AdvertBreak.h"
#include "Game/Services/Outreach/OwnServerHint.h"

namespace quenrel {

namespace {

namespace Keys = LocKeys::MultiplayerRoom;
using Way = RoomRequest::Way;

constexpr int kMinPlayers = MultiplayerCreateJoinRoomMediator::MIN_PLAYERS;
constexpr int kMaxPlayers = MultiplayerCreateJoinRoomMediator::MAX_PLAYERS;
constexpr double kSecondsBeforeAdvert = 1, kSecondsForAdvert = 80;

std::string GenerateRandomRoomName() { return fmt::format("Room_{}", Random::Range(1000, 9999)); }

// One for each part of the drawing, unless fewer were asked for.
int PlayerCountFor(const MultiplayerEntryPayload& entry) {
    const int parts = std::clamp(entry.drawingConfig ? entry.drawingConfig->totalParts : 0, kMinPlayers, kMaxPlayers);
    return entry.desiredPlayers >= kMinPlayers ? std::min(entry.desiredPlayers, parts) : parts;
}

}  // namespace

MultiplayerCreateOrJoinRoomState::MultiplayerCreateOrJoinRoomState(
    StateMachine* stateMachine, ISceneLoader* sceneLoader, IUIFactory* uiFactory, IRealtimeMultiplayerService* realtime,
    AdvertBreak* advertBreak, IProfileService* profileService, ILocalizationService* localization,
    ILocalizedTextApplier* textApplier, IAppLifecycleState* lifecycle, IDialogService* dialogService,
    IMultiplayerDrawingPresentationService* presentation, IAvatarService* avatarService, OwnServerHint* ownServerHint)
    : _stateMachine(stateMachine),
      _sceneLoader(sceneLoader),
      _uiFactory(uiFactory),
      _realtime(realtime),
      _advertBreak(advertBreak),
      _profileService(profileService),
      _localization(localization),
      _textApplier(textApplier),
      _dialogService(dialogService),
      _presentation(presentation),
      _avatarService(avatarService),
      _ownServerHint(ownServerHint),
      _regions(realtime, localization),
      _requests(realtime, &_regions, localization, lifecycle),
      _consent(profileService, localization, dialogService) {
    _regions.OnRegionsChanged.Subscribe(this, &MultiplayerCreateOrJoinRoomState::ApplyRegionsToUI);
    _requests.OnPhase.Subscribe(this, [this](const std::string& text) {
        _mediator->ShowStatus(text);
        _mediator->SetBusy(true, text);
    });
}

// --- coming and going ------------------------------------------------------------------------------------------------

void MultiplayerCreateOrJoinRoomState::Enter(MultiplayerEntryPayload payload) {
    const bool showAdvert = !std::exchange(payload.suppressEnterInterstitialOnce, false);
    _payload = std::move(payload);
    _regions.Reset();
    _request.reset();
    _leaving = _enterAdShowing = false;
    RunSafe(EnterAsync(showAdvert, _visit.Enter()), "[MultiplayerCreateOrJoinRoomState] Showing the screen");
}

void MultiplayerCreateOrJoinRoomState::Exit() {
    _visit.Exit();
    _waitingForJoin.Exit();
    const auto stopListening = [this](auto&... events) {
        (events.UnsubscribeAll(this), ...);
        (events.UnsubscribeAll(&_regions), ...);
    };
    stopListening(_realtime->OnRegionsReady, _realtime->OnLeftRoomEvent, _realtime->OnDisconnectedEvent,
                  _realtime->OnInviteReady, _realtime->OnLocalPlayerJoinedRoomEvent);
    if (const Ref<MultiplayerRoomMediator> screen = std::exchange(_mediator, nullptr)) {
        stopListening(screen->OnCreateRoom, screen->OnJoinRoom, screen->OnCancel, screen->OnRegionSelected,
                      screen->OnRequestPublicRoomsConsent);
    }
    _dialogService->HideCurrentDialog();
}

Task<> MultiplayerCreateOrJoinRoomState::EnterAsync(bool showAdvert, CancelToken left) {
    co_await _sceneLoader->LoadAsync(SceneEnum::Room);
    if (left.IsCancelled()) co_return;
    _realtime->SetNetworkingEnabled(true);
    if (_profileService->Data().DisplayName.empty()) _profileService->RandomizeDisplayName();
    try {
        co_await _avatarService->InitializeAsync({});
    } catch (...) {  // one can play without a face
    }
    if (left.IsCancelled()) co_return;
    _realtime->Initialize(_profileService->Data().DisplayName);
    if (!ShowScreen()) co_return ReturnToList();
    Listen();

    if (!_payload.inviteCode.empty()) {
        Begin({.way = Way::JoinByInvite,
               .inviteCode = _payload.inviteCode,
               .password = _payload.invitePassword,
               .maxPlayers = PlayerCountFor(_payload)},
              _localization->Get(Keys::StatusJoiningInvite, "Joining by invite…"));
    } else if (showAdvert) {
        co_await ShowEnterAdAsync(left);
    }
}

bool MultiplayerCreateOrJoinRoomState::ShowScreen() {
    try {
        _mediator = _uiFactory->CreateMultiplayerRoomMediator();
    } catch (...) {
        LogException("[MultiplayerCreateOrJoinRoomState] The screen's template is no good");
    }
    if (!_mediator) {
        LogError("[MultiplayerCreateOrJoinRoomState] Failed to create MultiplayerRoomMediator.");
        return false;
    }
    _mediator->Construct(Camera::Main(), _localization, _textApplier, _avatarService);
    _mediator->SetDefaultRoomName(GenerateRandomRoomName());
    _mediator->SetDefaultRoomPassword(fmt::format("{:04}", Random::Range(0, 10000)));
    ApplyRegionsToUI();
    _mediator->SetRegionDropdownInteractable(true);
    _mediator->SetSelectedDrawing(_presentation->GetTitle(DrawingId()), _presentation->GetPreviewSprite(DrawingId()));
    _mediator->ConfigurePrivateRoomAvailability(_consent.CanCreatePublicRooms());
    _mediator->SetMaxPlayers(PlayerCountFor(_payload));
    return true;
}

void MultiplayerCreateOrJoinRoomState::Listen() {
    using Self = MultiplayerCreateOrJoinRoomState;
    _mediator->OnCreateRoom.Subscribe(this, &Self::HandleCreateRoom);
    _mediator->OnJoinRoom.Subscribe(this, &Self::HandleJoinRoom);
    _mediator->OnCancel.Subscribe(this, &Self::HandleCancel);
    _mediator->OnRegionSelected.Subscribe(&_regions, &RegionFinder::OnRegionSelected);
    _mediator->OnRequestPublicRoomsConsent.Subscribe(this, [this](std::function<void(bool)> answer) {
        RunSafe(_consent.AskAsync(std::move(answer)), "[MultiplayerCreateOrJoinRoomState] Asking for consent");
    });

    _realtime->OnRegionsReady.Subscribe(&_regions, &RegionFinder::HandleRegionsReady);
    _realtime->OnLeftRoomEvent.Subscribe(this, &Self::OnLeftRoom);
    _realtime->OnDisconnectedEvent.Subscribe(this, &Self::OnDisconnected);
    _realtime->OnInviteReady.Subscribe(this, [this](const std::string& invite) {
        if (_request) _request->inviteCode = invite;
    });
    // Also when it comes after the request's time was up: the others see us in the room.
    _realtime->OnLocalPlayerJoinedRoomEvent.Subscribe(this, [this] {
        RunSafe(EnterLobbyAsync(_waitingForJoin.Enter()), "[MultiplayerCreateOrJoinRoomState] Entering the lobby");
    });
}

Task<> MultiplayerCreateOrJoinRoomState::ShowEnterAdAsync(CancelToken left) {
    co_await NextFrame{};
    co_await Delay(kSecondsBeforeAdvert, left);
    const Task<bool> advert =
        _advertBreak->ShowAsync(InterstitialSlot::Start, left, kSecondsForAdvert - kSecondsBeforeAdvert);
    if (advert.IsDone()) co_return;  // there was none, and a child who is typing must not be disturbed
    _enterAdShowing = true;
    co_await advert;
    if (left.IsCancelled()) co_return;
    _enterAdShowing = false;
    co_await NextFrame{};
    // After a request the screen shows how that goes, or why it failed.
    if (!left.IsCancelled() && !_request && !_realtime->CurrentRoom()) ShowPanel();
}

// --- what the player asks for ----------------------------------------------------------------------------------------

void MultiplayerCreateOrJoinRoomState::HandleCreateRoom(const std::string& roomName, int maxPlayers,
                                                        const std::string& password, bool isPublic,
                                                        bool forceSameDrawing) {
    isPublic = isPublic && _consent.CanCreatePublicRooms();
    const RoomRequest request{.way = Way::Create,
                              .roomName = IsBlank(roomName) ? GenerateRandomRoomName() : std::string(Trim(roomName)),
                              .password = isPublic ? "" : password,
                              .drawingId = DrawingId(),
                              .maxPlayers = std::max(maxPlayers, kMinPlayers),
                              .isPublic = isPublic,
                              .forceSameDrawing = forceSameDrawing};
    Begin(request,
          _localization->Format(Keys::StatusCreatingRoomForPlayers, "Creating room '{room}' for {count} players...",
                                {{"room", request.roomName}, {"count", std::to_string(request.maxPlayers)}}));
}

void MultiplayerCreateOrJoinRoomState::HandleJoinRoom(const std::string& roomCodeOrInvite,
                                                      const std::string& password) {
    const std::string text(Trim(roomCodeOrInvite));
    if (text.empty())
        return ShowCreateJoinError(_localization->Get(Keys::ErrorRoomNameEmpty, "Room name/invite is empty!"));
    const int maxPlayers = std::max(_payload.desiredPlayers, kMinPlayers);
    if (LooksLikeInvite(text)) {
        Begin({.way = Way::JoinByInvite, .inviteCode = text, .password = password, .maxPlayers = maxPlayers},
              _localization->Get(Keys::StatusJoiningByInvite, "Joining by invite…"));
    } else {
        Begin({.way = Way::JoinByName, .roomName = text, .password = password, .maxPlayers = maxPlayers},
              _localization->Format(Keys::StatusJoiningRoomShort, "Joining '{room}'…", {{"room", text}}));
    }
}

void MultiplayerCreateOrJoinRoomState::Begin(RoomRequest request, const std::string& status) {
    const CancelToken givenUp = _waitingForJoin.Enter();
    _request = std::move(request);
    _leaving = false;
    _realtime->LeaveRoom();  // a link may come while we are in another
    _realtime->Initialize(_profileService->Data().DisplayName);
    _mediator->SetBusy(true);
    _mediator->ShowStatus(status);
    _ownServerHint->ShowIfAlone();
    RunSafe(RunRequestAsync(givenUp), "[MultiplayerCreateOrJoinRoomState] Getting into a room");
}

Task<> MultiplayerCreateOrJoinRoomState::RunRequestAsync(CancelToken givenUp) {
    const std::optional<std::string> error = co_await _requests.RunAsync(*_request, givenUp);
    if (error && !givenUp.IsCancelled()) ShowCreateJoinError(*error);
}

void MultiplayerCreateOrJoinRoomState::HandleCancel() {
    _waitingForJoin.Exit();
    if (!_realtime->CurrentRoom()) return ReturnToList();
    _leaving = true;
    _mediator->ShowCreateJoinUI();
    _mediator->SetBusy(true, _localization->Get(Keys::OverlayLeaving, "Leaving…"));
    _realtime->LeaveRoom();
}

void MultiplayerCreateOrJoinRoomState::ReturnToList() {
    _realtime->SetNetworkingEnabled(false);
    _stateMachine->Enter<MultiplayerListState>();
}

// --- what the service tells ------------------------------------------------------------------------------------------

Task<> MultiplayerCreateOrJoinRoomState::EnterLobbyAsync(CancelToken givenUp) {
    co_await NextFrame{};  // a new room's invite code comes right behind the news of the join
    if (!givenUp.IsCancelled()) _stateMachine->Enter<RealtimeMultiplayerLobbyState>(BuildLobbyPayloadFromCurrentRoom());
}

// The room has the last word, but not on the password that has just worked. Should the connection have broken this
// moment, the request is all there is.
MultiplayerLobbyPayload MultiplayerCreateOrJoinRoomState::BuildLobbyPayloadFromCurrentRoom() const {
    const RoomRequest request = _request.value_or(RoomRequest{});
    MultiplayerLobbyPayload lobby{.EntryPayload = _payload,
                                  .RoomName = request.roomName,
                                  .Password = request.password,
                                  .DrawingId = DrawingId(),
                                  .MaxPlayers = request.maxPlayers,
                                  .ForceSameDrawing = request.forceSameDrawing};
    if (const RealtimeRoom* room = _realtime->CurrentRoom()) {
        const Properties& properties = room->CustomProperties;
        lobby.RoomName = room->Name;
        lobby.IsPublic = IsPropertyTrue(properties, RoomKeys::Public);
        if (room->MaxPlayers >= kMinPlayers) lobby.MaxPlayers = room->MaxPlayers;
    }
    // A pasted code may be escaped, and would be escaped once more in the lobby's link.
    const std::optional<InviteCode> invite = TryParseInvite(request.inviteCode);
    lobby.InviteCode = invite ? invite->ToText() : _realtime->BuildInviteCode(lobby.RoomName, lobby.Password);
    return lobby;
}

// Other rooms are left on the way into a new one, or because they have refused us, and that must stay readable.
void MultiplayerCreateOrJoinRoomState::OnLeftRoom() {
    if (std::exchange(_leaving, false)) ShowPanel();
}

void MultiplayerCreateOrJoinRoomState::OnDisconnected(DisconnectCause cause) {
    if (_enterAdShowing || cause == DisconnectCause::ByClient) return;
    if (_waitingForJoin.IsActive()) {  // the request goes on, and comes to an end of its own
        if (_request && _request->way == Way::JoinByName) return;
        _mediator->ShowStatus(_localization->Get(Keys::StatusReconnecting, "Reconnecting…"));
        _mediator->SetBusy(true, _localization->Get(Keys::OverlayConnecting, "Connecting…"));
    } else if (cause == DisconnectCause::InvalidAuthentication) {
        ShowCreateJoinError(_localization->Get(Keys::ErrorAuth, "Auth error. Please update the app and try again."));
    } else {
        ShowCreateJoinError(_localization->Format(Keys::ErrorDisconnectedTemplate, "Disconnected: {cause}",
                                                  {{"cause", std::string(EnumName(cause))}}));
    }
}

// --- the screen ------------------------------------------------------------------------------------------------------

void MultiplayerCreateOrJoinRoomState::ShowPanel() {
    _mediator->SetBusy(false);
    _mediator->ShowCreateJoinUI();
    ApplyRegionsToUI();
}

void MultiplayerCreateOrJoinRoomState::ShowCreateJoinError(const std::string& message) {
    _waitingForJoin.Exit();
    _leaving = false;
    ShowPanel();
    if (!message.empty()) _mediator->ShowError(message);
}

void MultiplayerCreateOrJoinRoomState::ApplyRegionsToUI() {
    _mediator->SetRegions(RealtimeRegionCatalog::GetDisplayRegions(), _regions.SelectedRegion());
}

std::string MultiplayerCreateOrJoinRoomState::DrawingId() const {
    return _payload.drawingConfig ? _payload.drawingConfig->drawingId : "";
}

}  // namespace quenrel

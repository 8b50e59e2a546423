/*
 * Joins the connection, the rooms, the drawing, the part assignment and the block list into one
 * service around a shared RoomClient. What the client hears goes to the part concerned, and the
 * events of the parts are raised again as the service's own, so listeners need to know only this
 * class. Requests for rooms pass through OnMainThread and may come from any thread. Questions
 * about players are answered directly from the current room and give empty or default values
 * outside one.
 */
#include "Game/RealtimeMultiplayer/Networking/Service/RealtimeMultiplayerService.h"

#include <fmt/format.h>

#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Game/Avatar/Layers/IAvatarService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeAvatarDto.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimePublicRoomsMapper.h"
#include "Game/Social/Cloud/RealtimePlayerIdentityService.h"

namespace quenrel {

using Started = RealtimeRoomService::Started;

// The client is kept as a reference, so it must not be null and must outlive the service. The
// identity and avatar services may be null, and are checked where they are used.
RealtimeMultiplayerService::RealtimeMultiplayerService(RoomClient* client,
                                                       IRealtimePlayerIdentityService* identityService,
                                                       IAvatarService* avatarService)
    : _client(*client), _identityService(identityService), _avatarService(avatarService) {
    // Loaded before ListenToClient, so that the list is there when the first call from a room
    // arrives.
    _blockList.Load();
    ListenToClient();
    PassOn(_connection.OnDisconnectedEvent, OnDisconnectedEvent);
    PassOn(_connection.OnRegionsReady, OnRegionsReady);
    // An empty list takes away the rooms that listeners have shown so far.
    _connection.OnPublicRoomBrowserReadyToClear.Subscribe(this, [this] { OnPublicRoomListChanged.Raise({}); });
    PassOn(_room.OnLocalPlayerJoinedRoomEvent, OnLocalPlayerJoinedRoomEvent);
    PassOn(_room.OnWrongMessage, OnWrongMessage);
    PassOn(_room.OnInviteReady, OnInviteReady);
    PassOn(_room.OnJoinRoomFailedEvent, OnJoinRoomFailedEvent);
    PassOn(_room.OnCreateRoomFailedEvent, OnCreateRoomFailedEvent);
    PassOn(_room.OnRoomGoFlagChanged, OnRoomGoFlagChanged);
    PassOn(_blockList.OnChanged, OnBlockListChanged);
}

// --- what the client hears -------------------------------------------------------------------------------------------

void RealtimeMultiplayerService::ListenToClient() {
    _client.RegionListReceived.Subscribe(&_connection, &RealtimeConnectionService::HandleRegionListReceived);
    _client.ConnectedToMaster.Subscribe(&_connection, &RealtimeConnectionService::HandleConnectedToMaster);
    _client.Disconnected.Subscribe(&_connection, &RealtimeConnectionService::HandleDisconnected);
    // The connection knows nothing of requests for rooms, so it is told here whether one is
    // waiting.
    _client.JoinedLobby.Subscribe(this, [this] { _connection.HandleJoinedLobby(_room.HasPendingRoomName()); });
    _client.RoomListUpdated.Subscribe(this, [this](const std::vector<LobbyRoom>& rooms) {
        OnPublicRoomListChanged.Raise(RealtimePublicRoomsMapper::Map(rooms));
    });
    _client.CreateRoomFailed.Subscribe(&_room, &RealtimeRoomService::HandleCreateRoomFailed);
    _client.JoinRoomFailed.Subscribe(&_room, &RealtimeRoomService::HandleJoinRoomFailed);
    _client.JoinedRoom.Subscribe(this, &RealtimeMultiplayerService::OnJoinedRoom);
    _client.LeftRoom.Subscribe(this, &RealtimeMultiplayerService::OnLeftRoom);
    _client.RoomPropertiesChanged.Subscribe(this, &RealtimeMultiplayerService::OnRoomPropertiesChanged);
    PassOn(_client.PlayerEntered, OnPlayerEnteredRoomEvent);
    PassOn(_client.PlayerLeft, OnPlayerLeftRoomEvent);
    PassOn(_client.PlayerPropertiesChanged, OnPlayerPropsUpdated);
    _client.CallReceived.Subscribe(this, [this](const RoomCall& call) {
        // Calls of blocked senders end here and never reach the drawing.
        if (!IsBlockedSender(call)) _drawing.Receive(call);
    });
}

// The identity goes out first, because HandleJoinedRoom raises the joined event, and its handlers
// may count on the player's id being set.
void RealtimeMultiplayerService::OnJoinedRoom() {
    PublishIdentity();
    _room.HandleJoinedRoom();
}

void RealtimeMultiplayerService::OnLeftRoom() {
    // Listeners hear of the leaving even when it is one step of switching off or of changing the
    // region.
    OnLeftRoomEvent.Raise();
    // Switching off inside a room has only left it so far.
    if (_networkingEnabled || _connection.IsSwitchingRegion()) return;
    // A client that is already connecting or disconnecting is left to finish that.
    if (!RealtimeConnectionService::IsConnectingOrDisconnecting(_client.State())) _client.Disconnect();
}

void RealtimeMultiplayerService::OnRoomPropertiesChanged(const Properties& changed) {
    using namespace RoomKeys;
    // The room goes first, so a start contained in the same change has been dealt with before
    // listeners look at the parts.
    _room.HandleRoomPropertiesUpdate(changed);
    constexpr const char* kOfAssignment[] = {PartMode, PartVersion, PartMap, PartSeed};
    // One event for each change, however many of the four keys are in it: mode, version and map
    // written together raise it once.
    if (std::ranges::any_of(kOfAssignment, [&](const char* key) { return changed.contains(key); })) {
        OnRoomPropsUpdated.Raise();
    }
}

// --- who we are ------------------------------------------------------------------------------------------------------

void RealtimeMultiplayerService::Initialize(const std::string& nickname) {
    // A given name wins, then the name the client already has; only a player with neither gets a
    // random one.
    if (!nickname.empty()) {
        _client.SetNickName(nickname);
    } else if (LocalPlayer().NickName.empty()) {
        _client.SetNickName(fmt::format("Player_{}", Random::Range(1000, 9999)));
    }
    // This may take a while, and PublishIdentity does not wait for it. An id that is found later
    // goes out when a room is joined, as OnJoinedRoom publishes again.
    if (_identityService) RunSafe(_identityService->InitializeAsync({}), "Finding out who the player is");
    PublishIdentity();
}

void RealtimeMultiplayerService::PublishIdentity() {
    const std::string id = GetLocalRealtimePlayerId();
    // Without an id nothing is published, neither the avatar nor the capabilities for the parts.
    if (IsBlank(id)) return;
    Properties identity{{PlayerKeys::PlayerId, id}};
    const std::string avatar = _avatarService ? RealtimeAvatarText(_avatarService->CurrentConfig()) : "";
    // The key is left out when there is no avatar, so that an empty text does not replace one
    // published before.
    if (!avatar.empty()) identity[PlayerKeys::Avatar] = avatar;
    _client.SetLocalProperties(identity);
    _partAssignment.ApplyLocalCapabilitiesToPlayer();
}

std::string RealtimeMultiplayerService::GetLocalRealtimePlayerId() {
    // Without a service of its own it asks a temporary one, so callers need not care whether one
    // was given.
    return _identityService ? _identityService->PlayerId() : RealtimePlayerIdentityService(nullptr).PlayerId();
}

// --- connection and regions ------------------------------------------------------------------------------------------

void RealtimeMultiplayerService::OnMainThread(std::function<void()> action) {
    // On the main thread the action has run by the time this returns; from another thread it is
    // still waiting in the queue.
    RunSafe(RunAsync(std::move(action)), "Passing a request on to the rooms");
}

void RealtimeMultiplayerService::SetNetworkingEnabled(bool enabled) {
    // The flag changes at once on the calling thread, while the tidying up below may have to wait
    // for the main thread.
    _networkingEnabled = enabled;
    if (enabled) return;
    // Requests still in the queue are dropped before the reset is added to it. In the other order,
    // Clear would drop the reset as well.
    _mainThreadQueue.Clear();
    OnMainThread([this] {
        // The pending request and the drawing are cleared before the connection is cut, so the
        // events of the disconnection find no request that is still open.
        _room.ResetAfterNetworkingDisabled();
        _connection.ResetAfterNetworkingDisabled();
        _drawing.Clear();
        _connection.HardDisconnect();
    });
}

void RealtimeMultiplayerService::Disconnect() {
    // Unlike switching networking off, this leaves the queue and the pending request as they are.
    OnMainThread([this] { _connection.Disconnect(); });
}

Task<bool> RealtimeMultiplayerService::SwitchRegionAsync(std::string regionCode, CancelToken ct) {
    // Does not pass through OnMainThread as the requests for rooms do, so it runs on the thread of
    // the caller.
    return _connection.SwitchRegionAsync(std::move(regionCode), ct);
}

Task<std::string> RealtimeMultiplayerService::WaitForBestRegionAsync(float timeoutSeconds, CancelToken ct) {
    return _connection.WaitForBestRegionAsync(timeoutSeconds, ct);
}

Task<std::string> RealtimeMultiplayerService::PingFreshBestRegionAsync(float timeoutSeconds, CancelToken ct) {
    return _connection.PingFreshBestRegionAsync(timeoutSeconds, ct);
}

Task<std::string> RealtimeMultiplayerService::WaitForConnectedRegionAsync(float timeoutSeconds, CancelToken ct) {
    return _connection.WaitForConnectedRegionAsync(timeoutSeconds, ct);
}

Task<std::vector<std::string>> RealtimeMultiplayerService::WaitForRegionsAsync(float timeoutSeconds, CancelToken ct) {
    return _connection.WaitForRegionsAsync(timeoutSeconds, ct);
}

// --- into a room -----------------------------------------------------------------------------------------------------

void RealtimeMultiplayerService::CreateRoom(const std::string& roomName, uint8_t maxPlayers,
                                            const std::string& password, bool isPublic, const std::string& drawingId,
                                            bool forceSameDrawing) {
    // The arguments are captured by copy, because from another thread this runs only after the
    // caller's strings may be gone.
    OnMainThread(
        [=, this] { _room.CreateRoom(roomName, maxPlayers, password, isPublic, drawingId, forceSameDrawing); });
}

void RealtimeMultiplayerService::JoinRoom(const std::string& roomName, const std::string& password) {
    // Started::Refused keeps an ordinary join out of a match that is under way. JoinStartedRoom is
    // the way back into one, and brings a ticket.
    OnMainThread([=, this] { _room.JoinRoom(roomName, password, Started::Refused); });
}

void RealtimeMultiplayerService::JoinRoomByInvite(const std::string& invite, const std::string& password) {
    OnMainThread([=, this] { _room.JoinRoomByInvite(invite, password, Started::Refused); });
}

void RealtimeMultiplayerService::JoinStartedRoom(const std::string& roomName, const std::string& password,
                                                 const std::string& ticket) {
    OnMainThread([=, this] { _room.JoinRoom(roomName, password, Started::Allowed, ticket); });
}

void RealtimeMultiplayerService::JoinStartedRoomByInvite(const std::string& invite, const std::string& password,
                                                         const std::string& ticket) {
    OnMainThread([=, this] { _room.JoinRoomByInvite(invite, password, Started::Allowed, ticket); });
}

// The argument is ignored, so the browser opens the same way whatever is passed.
void RealtimeMultiplayerService::OpenPublicRoomsBrowser(const std::string&) {
    OnMainThread([this] { _connection.OpenPublicRoomsBrowser(); });
}

std::string RealtimeMultiplayerService::BuildInviteCode(const std::string& roomName,
                                                        const std::string& password) const {
    return _room.BuildInviteCode(roomName, password);
}

// --- the players -----------------------------------------------------------------------------------------------------

const RealtimePlayer* RealtimeMultiplayerService::FindPlayer(int actorNumber) const {
    // Null both outside a room and for a number that nobody in the room has.
    return CurrentRoom() ? CurrentRoom()->FindPlayer(actorNumber) : nullptr;
}

bool RealtimeMultiplayerService::TryGetMyActorNumber(int& actorNumber) const {
    // The client gives 0 outside a room, which is no player's number.
    actorNumber = LocalActorNumber();
    return actorNumber != 0;
}

bool RealtimeMultiplayerService::TryGetRoomSnapshot(std::vector<RtPlayerInfo>& players, int& playerCount) const {
    // Emptied before the check, so a caller that ignores the result does not go on with the
    // players of an earlier room.
    players.clear();
    playerCount = 0;
    if (!CurrentRoom()) return false;
    for (const auto& [actor, player] : CurrentRoom()->Players) players.push_back({actor, player.NickName});
    playerCount = CurrentRoom()->PlayerCount();
    return true;
}

bool RealtimeMultiplayerService::TryGetPlayerName(int actorNumber, std::string& name) const {
    const RealtimePlayer* player = FindPlayer(actorNumber);
    // There is always a name to show. If nobody has number 7, it is "Player_7" and the result is
    // false; a player 7 without a nickname gets the same text, but true.
    name = player && !player->NickName.empty() ? player->NickName : fmt::format("Player_{}", actorNumber);
    return player != nullptr;
}

bool RealtimeMultiplayerService::TryGetPlayerRealtimeId(int actorNumber, std::string& id) const {
    const RealtimePlayer* player = FindPlayer(actorNumber);
    id = player ? PropertyText(player->CustomProperties, PlayerKeys::PlayerId) : "";
    // An id of only blanks is treated as missing, so false always comes with an empty text.
    if (IsBlank(id)) id.clear();
    return !id.empty();
}

}  // namespace quenrel

/*
 * Each request is kept in _pending by Begin, gets a number, and runs as a flow that waits for the
 * region, then for the lobby, and only then asks the client for the room. After each of these
 * waits a flow compares its number with _lastRequest and stops if a newer request has begun. The
 * client's answer comes back through the Handle methods, which check it against _pending before
 * they raise an event. The second half works on the room the client is in: its Go flag, who is
 * ready, its doors, and the drawing that is forced on all.
 */
#include "Game/RealtimeMultiplayer/Networking/Rooms/RealtimeRoomService.h"

#include <fmt/format.h>

#include "Engine/Base/Enums.h"
#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"

namespace quenrel {

namespace {

// Spells flags with a capital letter, where fmt alone would write "true" and "false".
const char* Said(bool flag) { return flag ? "True" : "False"; }

}  // namespace

// --- requests --------------------------------------------------------------------------------------------------------

void RealtimeRoomService::CreateRoom(const std::string& roomName, uint8_t maxPlayers, const std::string& password,
                                     bool isPublic, const std::string& drawingId, bool forceSameDrawing) {
    // The name is normalized before the comparison below, so two taps count as the same request
    // even if their raw names differ in what NormalizeRoomName removes.
    const Request request{.roomName = NormalizeRoomName(roomName),
                          .password = password,
                          .createMode = true,
                          .maxPlayers = maxPlayers,
                          .isPublic = isPublic,
                          .drawingId = drawingId,
                          .forceSameDrawing = forceSameDrawing};
    // A double tap: asking again would find the name taken, by the room that is being made.
    if (_client.State() == ClientState::Joining && request == _pending) return;
    // Begin comes first, because it raises _lastRequest, and the flow has to carry the new number.
    // With the old one it would stop after its first wait.
    Begin(request);
    RunSafe(CreateRoomAsync(_lastRequest), "Creating a room");
}

void RealtimeRoomService::JoinRoom(const std::string& roomName, const std::string& password, Started started,
                                   const std::string& ticket) {
    // With networking off the request is dropped without an event, and whatever is in _pending
    // stays as it was.
    if (!_networkingEnabled()) return;
    // createMode keeps its default of false, which is how HandleJoinedRoom later knows that there
    // is no invite to hand out.
    Begin({NormalizeRoomName(roomName), password, started, ticket});
    RunSafe(JoinRoomAsync(_lastRequest), "Joining a room");
}

void RealtimeRoomService::JoinRoomByInvite(const std::string& invite, const std::string& password, Started started,
                                           const std::string& ticket) {
    if (!_networkingEnabled()) return;
    // Parsing comes before Begin, so text that is no invite code leaves a request that is under
    // way undisturbed.
    const std::optional<InviteCode> code = TryParseInvite(invite);
    if (!code) {
        // What is no invite code may be anything, a password among it.
        LogWarning(fmt::format("[RTM] JoinRoomByInviteAsync invalid invite: ({} bytes)", invite.size()));
        return OnWrongMessage.Raise("Invalid invite code");
    }
    // Says only whether there is a password. Neither the password nor the tag in the code may get
    // into a log line.
    LogInfo(fmt::format("[RTM] JoinRoomByInviteAsync START invite={}|{} passwordProvided={}", code->region, code->room,
                        Said(!password.empty())));
    LogInfo(fmt::format("[RTM] JoinRoomByInviteAsync parsed region={} room={}", code->region, code->room));
    // The tag of the invite is not used here: the password given by the caller is the one that
    // goes to the server.
    Begin({code->room, password, started, ticket});
    RunSafe(JoinRoomByInviteAsync(_lastRequest, code->region), "Joining a room by its invite code");
}

// Raising the number is what ends the flows of earlier requests: each sees it after its next wait
// and returns. _pending is replaced at once, so from here on a flow with an old number must not
// read it.
void RealtimeRoomService::Begin(Request request) {
    ResetLocalTransientRoomProperties();
    _pending = std::move(request);
    ++_lastRequest;
}

// A room is made where the client is; it is looked for where the client was last sent.
Task<> RealtimeRoomService::CreateRoomAsync(int request) {
    // While an earlier request waits for its answer, the switch hangs up: that answer must not be taken for ours.
    const bool isKnocking = _client.State() == ClientState::Joining;
    std::string region = isKnocking ? _connection.CurrentRegionShort() : _connection.ConnectedRegion();
    // If this is empty as well, GoToRegionAsync accepts whichever region the connection finds.
    if (region.empty()) region = NormalizeRegionCode(_connection.TargetRegion());
    const bool isThere = co_await GoToRegionAsync(region);
    // The number is checked before the result. An outdated flow that reported its failure would go
    // through Fail and wipe the _pending of the request that replaced it.
    if (request != _lastRequest) co_return;
    if (!isThere) co_return Fail(OnCreateRoomFailedEvent, "Failed to switch to region '" + region + "'");
    const bool isInLobby = co_await _connection.EnsureJoinedLobbyAsync();
    if (request != _lastRequest) co_return;
    if (!isInLobby) co_return Fail(OnCreateRoomFailedEvent, "Failed to join lobby before room creation");

    // ClearPending does not raise the number, so a request that was cleared during the waits still
    // gets this far. It is recognized by createMode, which is false in an empty Request.
    if (!_networkingEnabled() || !_pending.createMode) co_return;
    // The region is compared once more with the one the client is really in. If "eu" was wanted
    // and this gives "us", the creation ends in a failure instead of a room where nobody looks for
    // it. An empty wanted region skips the comparison.
    const std::string actual = _connection.CurrentRegionShort();
    if (_client.State() != ClientState::JoinedLobby) {
        Fail(OnCreateRoomFailedEvent, fmt::format("Not in JoinedLobby. Current state: {}", EnumName(_client.State())));
    } else if (!region.empty() && region != actual) {
        Fail(OnCreateRoomFailedEvent,
             fmt::format("Create aborted: actual region '{}' does not match desired region '{}'", actual, region));
    } else {
        DoCreateRoom();
    }
}

Task<> RealtimeRoomService::JoinRoomAsync(int request) {
    // The target region goes first and the current one only fills in for it, the other way round
    // from CreateRoomAsync.
    std::string region = NormalizeRegionCode(_connection.TargetRegion());
    if (region.empty()) region = _connection.CurrentRegionShort();
    const bool isThere = co_await GoToRegionAsync(region);
    if (request != _lastRequest) co_return;
    if (!isThere) co_return Fail(OnJoinRoomFailedEvent, "Failed to switch to region '" + region + "'");
    const bool isInLobby = co_await _connection.EnsureJoinedLobbyAsync();
    if (request != _lastRequest) co_return;
    if (!isInLobby) co_return Fail(OnJoinRoomFailedEvent, "Failed to join lobby before room join");
    // DoJoinRoom looks at networking and the pending name again, so a request cleared during the
    // waits ends there in silence.
    DoJoinRoom();
}

// The region is taken by value, because the parsed code in JoinRoomByInvite is gone before the
// switch is done. There is no fallback to another region as in JoinRoomAsync: the room of an
// invite is in the region the invite names.
Task<> RealtimeRoomService::JoinRoomByInviteAsync(int request, std::string region) {
    const bool isThere = co_await _connection.SwitchRegionAsync(region);
    if (request != _lastRequest) co_return;
    LogInfo(fmt::format("[RTM] JoinRoomByInviteAsync switch result={} region={}", Said(isThere), region));
    if (!isThere) {
        LogWarning(fmt::format("[RTM] JoinRoomByInviteAsync failed to switch region={} {}", region,
                               _connection.BuildConnSnapshot()));
        co_return Fail(OnJoinRoomFailedEvent, "Failed to switch to invite region '" + region + "'");
    }
    const bool isInLobby = co_await _connection.EnsureJoinedLobbyAsync();
    if (request != _lastRequest) co_return;
    LogInfo(fmt::format("[RTM] JoinRoomByInviteAsync lobbyReady={}", Said(isInLobby)));
    const std::string room = fmt::format("room={} {}", _pending.roomName, _connection.BuildConnSnapshot());
    if (!isInLobby) {
        LogWarning(fmt::format("[RTM] JoinRoomByInviteAsync failed to join lobby region={} {}", region, room));
        co_return Fail(OnJoinRoomFailedEvent, "Failed to join lobby before invite join");
    }
    LogInfo("[RTM] JoinRoomByInviteAsync calling JoinRoom " + room);
    DoJoinRoom();
}

// Without a region, any will do.
Task<bool> RealtimeRoomService::GoToRegionAsync(std::string region) {
    if (!region.empty()) return _connection.SwitchRegionAsync(std::move(region));
    // This only sets the connection going. The wait for it is in EnsureJoinedLobbyAsync, which
    // both callers await next.
    _connection.EnsureConnected();
    return FromResult(true);
}

// The password itself is a property of the room but is left out of LobbyProperties. The lobby
// learns from HasPassword that there is one, and not which.
void RealtimeRoomService::DoCreateRoom() {
    using namespace RoomKeys;
    const RoomOptions options{
        .Password = _pending.password,
        .MaxPlayers = _pending.maxPlayers,
        .IsVisible = _pending.isPublic,
        .CustomProperties = {{Password, _pending.password},
                             {Public, _pending.isPublic},
                             {Go, false},
                             {Host, _client.LocalPlayer().NickName},
                             {DrawingId, _pending.drawingId},
                             {ForceSameDrawing, _pending.forceSameDrawing},
                             {HasPassword, !_pending.password.empty()}},
        .LobbyProperties = {Public, Go, Host, DrawingId, ForceSameDrawing, HasPassword, "MaxPlayers"}};
    _client.CreateRoom(_pending.roomName, options);
}

void RealtimeRoomService::DoJoinRoom() {
    if (!_networkingEnabled() || !HasPendingRoomName()) return;
    // A join that may not lead into a running match sends Go = true along as the condition that
    // rules the room out. With Started::Allowed the condition is empty.
    const Properties unless = _pending.started == Started::Refused ? Properties{{RoomKeys::Go, true}} : Properties{};
    _client.JoinRoom(_pending.roomName, _pending.password, _pending.ticket, unless);
}

// --- how they end ----------------------------------------------------------------------------------------------------

void RealtimeRoomService::HandleJoinedRoom() {
    // An earlier request's room, while the present one still waits for its turn at the connection.
    if (HasPendingRoomName() && !IsSameRoomName(_pending.roomName, _client.CurrentRoom()->Name)) {
        // _pending is left alone here, since it belongs to the newer request, whose flow still
        // needs it.
        return _client.LeaveRoom();
    }
    const Properties& properties = _client.CurrentRoom()->CustomProperties;
    // A server of an earlier build lets us in all the same.
    if (IsPropertyTrue(properties, RoomKeys::Go) && _pending.started == Started::Refused) {
        return RefuseJoinedRoom("Room already started");
    }
    // A room that forces one drawing but names none, or only blanks, can't be played. It is
    // refused before the joined event, so listeners don't take it for a room they are in.
    if (IsForceSameDrawingEnabled() && IsBlank(PropertyText(properties, RoomKeys::DrawingId))) {
        LogWarning("[RTM Service] forceDraw room missing drawingId");
        return RefuseJoinedRoom("Room configuration is invalid");
    }
    // A copy, because the name and password are still needed for the invite after _pending has
    // been emptied.
    const Request granted = _pending;
    ClearPending();  // first, because a handler may say that the player is ready, or ask for another room
    OnLocalPlayerJoinedRoomEvent.Raise();
    // Only the maker of the room gets an invite. It is built from the copy, so it names this room
    // even if a handler of the event above has asked for another.
    if (granted.createMode) OnInviteReady.Raise(BuildInviteCode(granted.roomName, granted.password));
}

// The message goes out first and the leaving follows, so a listener hears the reason before it
// hears that the room was left.
void RealtimeRoomService::RefuseJoinedRoom(const std::string& message) {
    _pending.started = Started::Refused;
    OnWrongMessage.Raise(message);
    _client.LeaveRoom();
}

// A wrong password and a closed room are for the player to read and go out as OnWrongMessage.
// Other refusals go through Fail as OnJoinRoomFailedEvent, with the server's code.
void RealtimeRoomService::HandleJoinRoomFailed(RoomRefusal refusal, const std::string& message) {
    const auto code = static_cast<int16_t>(refusal);
    LogWarning(
        fmt::format("[RTM] OnJoinRoomFailed code={} message={} {}", code, message, _connection.BuildConnSnapshot()));
    const bool isWrongPassword = refusal == RoomRefusal::Password;
    if (!isWrongPassword && refusal != RoomRefusal::Closed) return Fail(OnJoinRoomFailedEvent, message, code);
    ClearPending();
    OnWrongMessage.Raise(isWrongPassword ? "Wrong password" : "Room already started");
}

// The code passed on is the server's. Failures that happen before the server is asked, such as a
// region that can't be reached, carry the default of -1.
void RealtimeRoomService::HandleCreateRoomFailed(RoomRefusal refusal, const std::string& message) {
    const auto code = static_cast<int16_t>(refusal);
    LogWarning(fmt::format("[RTM Service] Create failed {}: {}", code, message));
    Fail(OnCreateRoomFailedEvent, message, code);
}

// _pending is cleared before the event, because a handler may ask for a room at once, and clearing
// afterwards would wipe that new request.
void RealtimeRoomService::Fail(const Event<int16_t, const std::string&>& failed, const std::string& message,
                               int16_t code) {
    ClearPending();
    failed.Raise(code, message);
}

// Leaves _lastRequest as it is, so a flow that is still waiting goes on. That is why
// CreateRoomAsync and DoJoinRoom look into _pending before they ask for a room.
void RealtimeRoomService::ClearPending() {
    _pending = {};
    _connection.ClearTargetRegionIfNotSwitching();
    ResetLocalTransientRoomProperties();
}

// Being ready and having accepted a part hold for one room only.
void RealtimeRoomService::ResetLocalTransientRoomProperties() {
    const Properties reset{{PlayerKeys::Ready, false}, {PlayerKeys::ReadyLong, false}, {PlayerKeys::PartAck, 0}};
    _client.SetLocalProperties(reset);
    // Forgotten only after the reset has been written. The other way round, the write would bring
    // the keys back.
    for (const auto& [key, value] : reset) _client.ForgetLocalProperty(key);
}

// --- in the room -----------------------------------------------------------------------------------------------------

void RealtimeRoomService::HandleRoomPropertiesUpdate(const Properties& changed) {
    // Any member can write that it has started. Then it has, and the seats are ours.
    if (IsPropertyTrue(changed, RoomKeys::Go) && !_client.CurrentRoom()->HasBegun) _client.BeginMatch();
    // Asks whether the flag was written, not whether it is true, so setting it back to false
    // raises the event too.
    if (changed.contains(RoomKeys::Go)) OnRoomGoFlagChanged.Raise();
}

void RealtimeRoomService::StartMatch() {
    // The master alone starts the match, so several players who press start don't each begin it.
    if (!_networkingEnabled() || !_client.IsMasterClient()) return;
    const auto& players = _client.CurrentRoom()->Players;
    const auto isReady = [](const auto& entry) { return IsPlayerReady(&entry.second); };
    // At least two players, and every one of them ready: one player who is ready alone does not
    // start a match.
    if (players.size() < 2 || !std::ranges::all_of(players, isReady)) return;
    _client.SetRoomDoors(true, false);  // still open, for who loses the connection and comes back
    SetRoomGo(true);
}

void RealtimeRoomService::SetRoomGo(bool value) {
    if (!_networkingEnabled()) return;
    const Properties go{{RoomKeys::Go, value}};
    // Starting hands the flag to BeginMatch, while false is an ordinary change of a property.
    // Unlike StartMatch, this asks neither for the master nor for ready players.
    value ? _client.BeginMatch(go) : _client.SetRoomProperties(go);
}

void RealtimeRoomService::SetLocalReady(bool ready) {
    // Outside a room nothing is written, or the player would enter the next room already marked as
    // ready.
    if (_client.InRoom()) _client.SetLocalProperties({{PlayerKeys::Ready, ready}});
}

// Null counts as not ready, so the result of FindPlayer can be passed in unchecked. Only
// PlayerKeys::Ready is read, the key that SetLocalReady writes.
bool RealtimeRoomService::IsPlayerReady(const RealtimePlayer* player) {
    return player && IsPropertyTrue(player->CustomProperties, PlayerKeys::Ready);
}

// Opens the doors but does not touch Go, so a room whose Go is true keeps it.
void RealtimeRoomService::ReopenRoom() {
    if (_networkingEnabled() && _client.IsMasterClient()) _client.SetRoomDoors(true, true);
}

void RealtimeRoomService::LeaveRoom() {
    if (_networkingEnabled()) _client.LeaveRoom();
}

// Being in a room is checked first, because CurrentRoom is dereferenced right after.
bool RealtimeRoomService::IsForceSameDrawingEnabled() const {
    return _client.InRoom() && IsPropertyTrue(_client.CurrentRoom()->CustomProperties, RoomKeys::ForceSameDrawing);
}

// The argument is overwritten in every case. Without forcing it comes back empty; with an id of
// only blanks it holds those blanks, and the result is false.
bool RealtimeRoomService::TryGetForcedDrawingId(std::string& drawingId) const {
    drawingId.clear();
    if (IsForceSameDrawingEnabled())
        drawingId = PropertyText(_client.CurrentRoom()->CustomProperties, RoomKeys::DrawingId);
    return !IsBlank(drawingId);
}

// The region is that of the present connection, so this has to be called while the client is in
// the region of the room. The text has the form region|room|tag, and the tag stands in for the
// password.
std::string RealtimeRoomService::BuildInviteCode(const std::string& roomName, const std::string& password) const {
    return InviteCode{_connection.CurrentRegionCode(), roomName, PasswordTag(password)}.ToText();
}

}  // namespace quenrel

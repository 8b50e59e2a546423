/*
 * Runs the connection as a state machine: requests check the state, move it on and send a frame,
 * and the server's answers move it further and raise the events. Connecting is a coroutine that
 * waits on `_welcome`, which a frame, the channel's end or a timeout completes, whichever is
 * first. From then on frames go to HearInRoom or HearOutsideRoom, depending on the state. Endings
 * come together in EndConnection. State and room are updated before an event is raised, because
 * handlers may ask for the next thing at once.
 */
#include "Game/RealtimeMultiplayer/Networking/Client/RoomClient.h"

#include <fmt/format.h>

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Data/JsonReader.h"
#include "Game/RealtimeMultiplayer/Networking/Client/RoomFrames.h"

namespace quenrel {

namespace {

constexpr double kSoonestFailure = 1;

// The code matters only when the opening was refused: 404 blames the region, 401 and 403 the
// player's credentials, and anything else is a plain failure.
DisconnectCause CauseOf(const ChannelEnd& end) {
    switch (end.cause) {
        case ChannelEnd::Cause::Refused:
            if (end.code == 404) return DisconnectCause::InvalidRegion;
            if (end.code == 401 || end.code == 403) return DisconnectCause::InvalidAuthentication;
            return DisconnectCause::ConnectFailed;
        case ChannelEnd::Cause::Closed:
            return DisconnectCause::ByServer;
        case ChannelEnd::Cause::Broken:
            return DisconnectCause::ConnectionLost;
        case ChannelEnd::Cause::Silent:
            return DisconnectCause::ServerTimeout;
    }
    return DisconnectCause::None;
}

void Merge(Properties& properties, const Properties& changes) {
    for (const auto& [key, value] : changes) properties[key] = value;
}

}  // namespace

// --- the connection --------------------------------------------------------------------------------------------------

int64_t RoomClient::ServerTimestampMs() const {
    // With a welcome that says 105000 when our clock stands at 100 s, the server is 5000 ms ahead;
    // at 102 s this gives 107000.
    return _serverAheadMs ? std::llround(Time::RealNow() * 1000 + *_serverAheadMs) : 0;
}

void RoomClient::Connect() {
    if (!IsDisconnected()) return;
    // Set before the task starts, so that a second Connect turns back at the check above.
    _state = ClientState::ConnectingToNameServer;
    _attempt = {};
    RunSafe(ConnectAsync(_attempt.Token()), "Connecting to the rooms");
}

Task<> RoomClient::ConnectAsync(CancelToken ct) {
    // Made before the attempt, so that the two run side by side: a failure after 0.3 s is told
    // after one second, one after 3 s without further delay.
    const Task<> soonestFailure = Delay(kSoonestFailure);
    DisconnectCause cause = DisconnectCause::ConnectFailed;
    try {
        cause = co_await TryConnectAsync(ct);
    } catch (const NetworkError& error) {
        LogWarning(fmt::format("[RTM] The rooms can't be reached: {}", error.what()));
    }
    // After a welcome HearOutsideRoom has already moved the state on. After a cancellation the one
    // who cancelled ends the connection, and a second ending from here would be one too many.
    if (cause == DisconnectCause::None || ct.IsCancelled()) co_return;
    // Dropped before the wait, so that a failed channel can't report anything during it.
    _channel.reset();
    co_await soonestFailure;
    // Asked again, since Disconnect may have been called during the delay.
    if (!ct.IsCancelled()) EndConnection(cause);
}

// A wait may have ended just before the attempt was given up, so the token is asked after each.
Task<DisconnectCause> RoomClient::TryConnectAsync(CancelToken ct) {
    co_await Regions.FetchAsync(ct);
    ct.ThrowIfCancelled();
    // Raised before FixedRegion is read, so a handler can still choose from the fresh list.
    RegionListReceived.Raise();
    std::string region = FixedRegion;
    // A single region needs no ping: FetchAsync has made it the best one.
    if (region.empty()) region = Regions.Codes().size() == 1 ? Regions.Best() : co_await Regions.PingAsync();
    if (region.empty()) co_return DisconnectCause::ConnectFailed;
    if (!Regions.Has(region)) co_return DisconnectCause::InvalidRegion;
    const std::string url = co_await Regions.UrlAsync(region, ct);
    ct.ThrowIfCancelled();

    _state = ClientState::ConnectingToMaster;
    _wantedRegion = region;
    // Both handles share one result. This one stays with the attempt even when a later attempt
    // replaces `_welcome`.
    const CompletionSource<DisconnectCause> welcome = _welcome = {};
    _channel = std::make_unique<Channel>(*_network, url);
    _channel->Received.Subscribe(this, &RoomClient::OnFrame);
    _channel->Ended.Subscribe(this, &RoomClient::OnChannelEnded);
    co_await WhenAny(welcome.GetTask(), Delay(RegionDirectory::kSecondsToAnswer));
    // Does nothing if there is a result by now. Otherwise it also shuts out a late welcome, whose
    // own TrySetResult then fails in HearOutsideRoom.
    welcome.TrySetResult(DisconnectCause::ServerTimeout);
    co_return welcome.GetTask().Result();
}

void RoomClient::OnChannelEnded(const ChannelEnd& end) {
    if (_state == ClientState::ConnectingToMaster) {
        // ConnectAsync is still waiting, and it reports the failure after its delay. Ending the
        // connection here would skip that.
        _welcome.TrySetResult(CauseOf(end));
    } else {
        EndConnection(CauseOf(end));
    }
}

void RoomClient::Disconnect() {
    if (IsDisconnected() || _state == ClientState::Disconnecting) return;
    _state = ClientState::Disconnecting;
    HangUp();
    // Put off to the next frame, so that Disconnected is not raised inside the caller's own call.
    // The client may be gone by then, hence the check.
    Scheduler::PostNextFrame([self = Ref<RoomClient>(this)] {
        if (self) self->EndConnection(DisconnectCause::ByClient);
    });
}

void RoomClient::HangUp() {
    _attempt.Cancel();
    _channel.reset();
    _local.ActorNumber = 0;
}

void RoomClient::EndConnection(DisconnectCause cause) {
    HangUp();
    // What was going on is noted and cleared before the first event, so that a handler finds the
    // client disconnected and may call Connect.
    const bool wasKnocking = std::exchange(_state, ClientState::Disconnected) == ClientState::Joining;
    const bool wasInRoom = std::exchange(_room, std::nullopt).has_value();
    Disconnected.Raise(cause);
    // `_room` is kept while leaving and disconnecting, so a stay that was cut short there gets its
    // event as well.
    if (wasInRoom) LeftRoom.Raise();
    if (wasKnocking && IsDisconnected()) {  // unless a handler is trying again already
        (_isCreating ? CreateRoomFailed : JoinRoomFailed).Raise(RoomRefusal::NoAnswer, "Disconnected before an answer");
    }
}

// --- what we say -----------------------------------------------------------------------------------------------------

bool RoomClient::Send(std::string frame) {
    if (frame.size() > ClientFrames::kLargest || !IsValidUtf8(frame)) {  // either would cost us the connection
        LogWarning(fmt::format("[RTM] A frame of {} bytes is too large or no text, and is not sent", frame.size()));
        return false;
    }
    // There must be a channel. Callers make sure by checking the state, as HangUp drops it.
    _channel->Send(std::move(frame));
    return true;
}

void RoomClient::JoinLobby() {
    if (_state != ClientState::ConnectedToMaster) return;
    _state = ClientState::JoiningLobby;
    Send(ClientFrames::kLobby);
}

void RoomClient::CreateRoom(const std::string& name, const RoomOptions& options) {
    Knock(ClientFrames::Create(name, options, _local), true);
}

void RoomClient::JoinRoom(const std::string& name, const std::string& password, const std::string& ticket,
                          const Properties& unless) {
    Knock(ClientFrames::Join(name, password, ticket, unless, _local), false);
}

void RoomClient::Knock(std::string frame, bool isCreating) {
    if (_state != ClientState::ConnectedToMaster && _state != ClientState::JoinedLobby) return;
    // Remembered for Refuse, which puts us back where we knocked from, in the lobby or outside it.
    _stateBeforeKnock = std::exchange(_state, ClientState::Joining);
    _isCreating = isCreating;
    if (Send(std::move(frame))) return;
    // A name that can't be sent gets the answer that the server gives to one that it can't use.
    Scheduler::Post([self = Ref<RoomClient>(this)] {
        // Posted so that the failure does not come inside CreateRoom or JoinRoom. By then the
        // connection may have ended, and EndConnection has told of the failure itself.
        if (self && self->_state == ClientState::Joining) self->Refuse(RoomRefusal::Invalid, "Invalid request");
    });
}

void RoomClient::LeaveRoom() {
    if (!InRoom()) return;
    // From here on InRoom is false, so calls and changes are dropped and what still arrives from
    // the room is ignored. The room itself is kept until the server says "left".
    _state = ClientState::Leaving;
    _local.ActorNumber = 0;
    Send(ClientFrames::kLeave);
}

bool RoomClient::SetRoomProperties(const Properties& changes) { return ChangeRoom(changes, false); }

// HasBegun is not touched here. It is set when the server's frame comes back, so MatchBegun is
// raised by the same path for whoever began the match and for the others.
bool RoomClient::BeginMatch(const Properties& changes) { return ChangeRoom(changes, true); }

bool RoomClient::ChangeRoom(const Properties& changes, bool beginsMatch) {
    if (!InRoom()) return false;
    std::string frame = ClientFrames::RoomProperties(changes, beginsMatch);
    const RoomPropertySizes sizes = ServerFrame::Read(frame).sizes;  // it comes back spelled the same
    // Checked before sending, and our copies change only after Send has accepted the frame, so a
    // false result leaves both the room and its sizes as they were.
    if (!_roomSizes.HasSpaceFor(sizes)) {
        LogWarning("[RTM] The room's properties are full, and a change to them is not sent");
        return false;
    }
    if (!Send(std::move(frame))) return false;
    _roomSizes.Merge(sizes);
    Merge(_room->CustomProperties, changes);
    return true;
}

void RoomClient::SetRoomDoors(bool isOpen, bool isVisible) {
    if (!InRoom()) return;
    Send(ClientFrames::RoomDoors(isOpen, isVisible));
    _room->IsOpen = isOpen;
    _room->IsVisible = isVisible;
}

void RoomClient::FinishPart() {
    if (InRoom()) Send(ClientFrames::kFinishPart);
}

void RoomClient::SetLocalProperties(const Properties& changes) {
    // While we knock, it arrives right behind us.
    if ((InRoom() || _state == ClientState::Joining) && !Send(ClientFrames::PlayerProperties(changes))) return;
    // Outside a room nothing is sent, and the change waits here for the next knock, which takes
    // `_local` along.
    Merge(_local.CustomProperties, changes);
    ShowLocalPropertiesInRoom();
}

void RoomClient::ForgetLocalProperty(const std::string& key) {
    _local.CustomProperties.erase(key);
    ShowLocalPropertiesInRoom();
}

void RoomClient::ShowLocalPropertiesInRoom() {
    // EnterRoom has made sure that we have an entry, and HearInRoom ignores a "gone" about
    // ourselves.
    if (InRoom()) _room->Players[_local.ActorNumber].CustomProperties = _local.CustomProperties;
}

bool RoomClient::CallOthers(std::string_view method, const std::vector<RoomValue>& arguments) {
    return Call("others", method, arguments);
}

bool RoomClient::CallMaster(std::string_view method, const std::vector<RoomValue>& arguments) {
    return Call("master", method, arguments);
}

bool RoomClient::CallPlayer(int actorNumber, std::string_view method, const std::vector<RoomValue>& arguments) {
    return Call(actorNumber, method, arguments);
}

// `to` is either one of the words "others" and "master" or an actor number.
bool RoomClient::Call(const RoomValue& to, std::string_view method, const std::vector<RoomValue>& arguments) {
    return InRoom() && Send(ClientFrames::Call(to, method, arguments));
}

// --- what we hear ----------------------------------------------------------------------------------------------------

void RoomClient::OnFrame(const std::string& text) {
    ServerFrame frame;
    try {
        frame = ServerFrame::Read(text);
    } catch (const JsonError&) {
        LogWarning("[RTM] A frame from the server can't be read");                     // the error may quote a password
        if (_state == ClientState::Joining) EndConnection(DisconnectCause::ByServer);  // no other answer will come
        return;
    }
    if (InRoom()) {
        HearInRoom(frame);
        // A call changes nothing in the room, so it is not measured again. The room is checked for
        // first, because a handler that ran just now may have ended it.
        if (frame.type != "call" && _room && _room->IsTooLarge()) EndConnection(DisconnectCause::ByServer);
    } else {
        HearOutsideRoom(frame);
    }
}

void RoomClient::HearOutsideRoom(ServerFrame& frame) {
    if (frame.type == "welcome" && _state == ClientState::ConnectingToMaster) {
        if (!_welcome.TrySetResult(DisconnectCause::None)) return;  // too late
        _cloudRegion = _wantedRegion;
        // Kept as a difference to our clock, from which ServerTimestampMs works out the time at
        // any later moment.
        _serverAheadMs = static_cast<double>(frame.timeMs) - Time::RealNow() * 1000;
        _state = ClientState::ConnectedToMaster;
        ConnectedToMaster.Raise();
    } else if (frame.type == "rooms") {
        if (_state == ClientState::JoiningLobby) {
            _state = ClientState::JoinedLobby;
            JoinedLobby.Raise();
        }
        // Asked anew after JoinedLobby: its handler may have knocked already, and then the list is
        // still passed on, or disconnected, and then it is not.
        if (_state == ClientState::JoinedLobby || _state == ClientState::Joining) RoomListUpdated.Raise(frame.rooms);
    } else if (frame.type == "joined" && _state == ClientState::Joining) {
        EnterRoom(frame);
    } else if (frame.type == "refused" && _state == ClientState::Joining) {
        Refuse(frame.refusal, frame.message);
    } else if (frame.type == "left" && _state == ClientState::Leaving) {
        _room.reset();
        _state = ClientState::ConnectedToMaster;
        LeftRoom.Raise();
        // A handler of LeftRoom may have gone on to the lobby or another room, and
        // ConnectedToMaster would then come too late to be true.
        if (_state == ClientState::ConnectedToMaster) ConnectedToMaster.Raise();
    }
}

void RoomClient::EnterRoom(ServerFrame& joined) {
    // Points into `joined.room`, so it has to be read before the room is moved away below.
    const RealtimePlayer* self = joined.room.FindPlayer(joined.actor);
    if (joined.actor <= 0 || !self) return EndConnection(DisconnectCause::ByServer);
    _local.ActorNumber = joined.actor;
    // The server decides on number, seat and guest; name and properties stay our own.
    _local.Number = self->Number;
    _local.Seat = self->Seat;
    _local.IsGuest = self->IsGuest;
    _ticket = std::move(joined.ticket);
    _room = std::move(joined.room);
    _roomSizes = std::move(joined.sizes);
    _state = ClientState::Joined;
    // Properties may have changed since the knock was written, so our entry in the server's room
    // is replaced by what we have now.
    ShowLocalPropertiesInRoom();
    JoinedRoom.Raise();
}

void RoomClient::Refuse(RoomRefusal refusal, const std::string& message) {
    // Restored first, so that a handler can knock again at once.
    _state = _stateBeforeKnock;
    (_isCreating ? CreateRoomFailed : JoinRoomFailed).Raise(refusal, message);
}

void RoomClient::HearInRoom(ServerFrame& frame) {
    auto& players = _room->Players;
    if (frame.type == "call") {
        frame.call.Sender = _room->FindPlayer(frame.from);
        // A call from somebody who is not in our list is dropped, which is why handlers can count
        // on a sender.
        if (frame.call.Sender) CallReceived.Raise(frame.call);
    } else if (frame.type == "room") {
        // A frame may name just one of the doors; the other stays as it was.
        _room->IsOpen = frame.open.value_or(_room->IsOpen);
        _room->IsVisible = frame.visible.value_or(_room->IsVisible);
        Merge(_room->CustomProperties, frame.props);
        _roomSizes.Merge(frame.sizes);
        // True for the first such frame only. In a room whose match had begun when we came in,
        // nothing is raised. Properties are merged above, so the handler of MatchBegun sees those
        // that came along.
        if (frame.begun && !std::exchange(_room->HasBegun, true)) {
            _room->Away.clear();
            MatchBegun.Raise();
        }
        if (!frame.props.empty()) RoomPropertiesChanged.Raise(frame.props);
    } else if (frame.type == "player" && players.contains(frame.actor)) {
        // Our own entry exists twice, in `_local` and in the room, and both take the change.
        if (frame.actor == _local.ActorNumber) Merge(_local.CustomProperties, frame.props);
        Merge(players[frame.actor].CustomProperties, frame.props);
        PlayerPropertiesChanged.Raise(players[frame.actor]);
    } else if (frame.type == "entered" && frame.player.ActorNumber > 0) {
        if (players.contains(frame.player.ActorNumber)) return;
        // Somebody whose old connection still hung, say number 2 as actor 2, may come back as
        // actor 5. The old entry goes here without a PlayerLeft.
        _room->SitDown(frame.player);
        PlayerEntered.Raise(players.at(frame.player.ActorNumber));
    } else if (frame.type == "gone" && frame.actor != _local.ActorNumber) {
        // Taken over even if the leaver is unknown to us, as actor 2 is after such a return, and
        // before PlayerLeft, so that its handler sees the new master.
        _room->MasterActor = frame.master;
        if (!players.contains(frame.actor)) return;
        // A copy, since GetUp erases the entry; the handler still gets the actor number of the
        // stay that ended.
        const RealtimePlayer gone = players.at(frame.actor);
        _room->GetUp(gone);
        PlayerLeft.Raise(gone);
    }
}

}  // namespace quenrel

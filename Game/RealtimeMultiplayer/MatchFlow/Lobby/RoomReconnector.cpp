/*
 * Turns what the service tells about the connection into two events, Rejoined and Failed.
 * TryReconnectToRoom opens an attempt that a timer watches, and joining, an error or the timer
 * ends it, whichever comes first. Failures pass through Fail(), and the room is told of a loss or
 * a return before the listeners are.
 */
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RoomReconnector.h"

#include "Engine/Base/Text.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

constexpr double kSecondsToRejoin = 12;

}  // namespace

void RoomReconnector::Watch() {
    _realtime->OnLocalPlayerJoinedRoomEvent.Subscribe(this, &RoomReconnector::OnLocalJoined);
    _realtime->OnLeftRoomEvent.Subscribe(this, [this] {
        // Leaving a room during a rejoin must not end the attempt as lost; a disconnect, below,
        // does.
        if (!IsJoining()) OnLost();
    });
    _realtime->OnDisconnectedEvent.Subscribe(this, [this](DisconnectCause) { OnLost(); });
    _realtime->OnJoinRoomFailedEvent.Subscribe(this, &RoomReconnector::OnJoinFailed);
    _realtime->OnWrongMessage.Subscribe(this, &RoomReconnector::OnWrongMessage);
}

void RoomReconnector::StopWatching() {
    _attempt.Exit();
    _realtime->OnLocalPlayerJoinedRoomEvent.UnsubscribeAll(this);
    _realtime->OnLeftRoomEvent.UnsubscribeAll(this);
    _realtime->OnDisconnectedEvent.UnsubscribeAll(this);
    _realtime->OnJoinRoomFailedEvent.UnsubscribeAll(this);
    _realtime->OnWrongMessage.UnsubscribeAll(this);
}

void RoomReconnector::TryReconnectToRoom() {
    if (IsJoining()) return;
    // The attempt is opened before the join is asked for, so that an answer or an exception during
    // the call finds it open and can end it.
    RunSafe(WatchReconnectTimeoutAsync(_attempt.Enter()), "[MultiplayerLobbyState] Waiting to be back in the room");
    const MultiplayerLobbyPayload& facts = _room->Facts;
    try {
        _realtime->SetNetworkingEnabled(true);
        _realtime->Initialize("");
        if (IsBlank(facts.InviteCode)) {
            _realtime->JoinStartedRoom(facts.RoomName, facts.Password, facts.Ticket);
        } else {
            _realtime->JoinStartedRoomByInvite(facts.InviteCode, facts.Password, facts.Ticket);
        }
    } catch (...) {
        LogWarning("[MultiplayerLobbyState] Reconnect failed: " + Describe());
        Fail(Failure::RoomNotFound);
    }
}

Task<> RoomReconnector::WatchReconnectTimeoutAsync(CancelToken ended) {
    co_await Delay(kSecondsToRejoin, ended);
    if (!ended.IsCancelled()) Fail(Failure::Connection);
}

void RoomReconnector::OnLocalJoined() {
    _attempt.Exit();
    _room->NoteRejoined();
    Rejoined.Raise();
}

void RoomReconnector::OnLost() {
    _room->NoteLost();
    Fail(Failure::Connection);
}

// Without an answer the room may well be there.
void RoomReconnector::OnJoinFailed(int16_t code, const std::string&) {
    if (code == static_cast<int16_t>(RoomRefusal::NoAnswer)) return Fail(Failure::Connection);
    // Just this refusal marks the room as gone; the others are reported as RoomNotFound too, but
    // without that note.
    if (code == static_cast<int16_t>(RoomRefusal::Missing)) _room->NoteGone();
    Fail(Failure::RoomNotFound);
}

void RoomReconnector::OnWrongMessage(const std::string& message) {
    if (!IsBlank(message)) LogWarning("[MultiplayerLobbyState] Wrong message: " + message);
    Fail(Failure::Connection);
}

void RoomReconnector::Fail(Failure failure) {
    // Ended before the event goes out: the lobby works out its stage while handling it, and would
    // still show Reconnecting.
    _attempt.Exit();
    Failed.Raise(failure);
}

}  // namespace quenrel

#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RoomReconnector.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/KnownRoom.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

namespace {

constexpr double kSecondsToRejoin = 12;
// The server keeps a broken connection in its seat for up to 10 s.
constexpr double kSecondsToWaitForSeat = 11, kSecondsBetweenKnocks = 0.5;

}  // namespace

void RoomReconnector::Watch() {
    _realtime->OnLocalPlayerJoinedRoomEvent.Subscribe(this, &RoomReconnector::OnLocalJoined);
    _realtime->OnLeftRoomEvent.Subscribe(this, [this] {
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
    RunSafe(WatchReconnectTimeoutAsync(_attempt.Enter()), "[MultiplayerLobbyState] Waiting to be back in the room");
    _attemptBegan = Time::RealNow();
    Knock();
}

void RoomReconnector::Knock() {
    const MultiplayerLobbyPayload& facts = _room->Facts;
    try {
        _realtime->SetNetworkingEnabled(true);
        _realtime->Initialize("");
        if (IsBlank(facts.InviteCode)) {
            _realtime->JoinStartedRoom(facts.RoomName, facts.Password);
        } else {
            _realtime->JoinStartedRoomByInvite(facts.InviteCode, facts.Password);
        }
    } catch (...) {
        LogWarning("[MultiplayerLobbyState] Reconnect failed: " + Describe());
        Fail(Failure::RoomNotFound);
    }
}

Task<> RoomReconnector::KnockAgainAsync(CancelToken ended) {
    co_await Delay(kSecondsBetweenKnocks, ended);
    if (!ended.IsCancelled()) Knock();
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

// Without an answer the room may well be there. A full room is most likely full with the player's own old connection.
void RoomReconnector::OnJoinFailed(int16_t code, const std::string&) {
    if (code == static_cast<int16_t>(RoomRefusal::NoAnswer)) return Fail(Failure::Connection);
    if (code == static_cast<int16_t>(RoomRefusal::Missing)) _room->NoteGone();
    const bool isFull = code == static_cast<int16_t>(RoomRefusal::Full);
    if (!isFull || Time::RealNow() - _attemptBegan >= kSecondsToWaitForSeat) return Fail(Failure::RoomNotFound);
    RunSafe(KnockAgainAsync(_attempt.Token()), "[MultiplayerLobbyState] Waiting for a seat");
}

void RoomReconnector::OnWrongMessage(const std::string& message) {
    if (!IsBlank(message)) LogWarning("[MultiplayerLobbyState] Wrong message: " + message);
    Fail(Failure::Connection);
}

void RoomReconnector::Fail(Failure failure) {
    _attempt.Exit();
    Failed.Raise(failure);
}

}  // namespace quenrel

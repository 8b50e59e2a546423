// The way back into the lobby's room, also after its match has started. Whatever the server does, an attempt ends.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/Infrastructure/States/EnterVersion.h"

namespace quenrel {

class IRealtimeMultiplayerService;
class KnownRoom;

class RoomReconnector {
public:
    RoomReconnector(IRealtimeMultiplayerService* realtime, KnownRoom* room) : _realtime(realtime), _room(room) {}

    enum class Failure { Connection, RoomNotFound };
    Event<> Rejoined;       // also when the server's answer comes after the attempt was given up
    Event<Failure> Failed;  // the room was lost, or an attempt has led nowhere

    void Watch();
    void StopWatching();

    void TryReconnectToRoom();
    bool IsJoining() const { return _attempt.IsActive(); }

private:
    Task<> WatchReconnectTimeoutAsync(CancelToken ended);
    void OnLocalJoined();
    void OnLost();
    void OnJoinFailed(int16_t code, const std::string& message);
    void OnWrongMessage(const std::string& message);
    void Fail(Failure failure);

    IRealtimeMultiplayerService* _realtime;
    KnownRoom* _room;
    EnterVersion _attempt;
};

}  // namespace quenrel

// From "all are ready" to the room's "go". The master deals out the parts of the drawing, waits until everybody has
// acknowledged theirs, and starts the match.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/Infrastructure/States/EnterVersion.h"

namespace quenrel {

class IRealtimeMultiplayerService;
class KnownRoom;
class RoomClient;

class MatchStarter {
public:
    MatchStarter(IRealtimeMultiplayerService* realtime, RoomClient* client, KnownRoom* room)
        : _realtime(realtime), _client(client), _room(room) {}

    // How a start ends, unless it is cancelled.
    enum class Outcome { Started, CalledOff, Failed };
    Event<Outcome> Ended;

    // The master
    void TryAutoStartIfAllReady();
    bool IsStarting() const { return _start.IsActive(); }
    void Cancel() { _start.Exit(); }

    // Everybody
    void AcceptPartAssignment();
    void AcceptPartAssignmentSoon();  // once for all that were dealt meanwhile, however often a member does that
    int ResolveStableLocalPartIndex() const;

private:
    Task<> StartAsync(CancelToken cancelled);
    Task<Outcome> PreparePartAssignmentAndStartAsync(CancelToken cancelled);
    Task<> AcceptLaterAsync();
    Task<bool> WaitForPartAssignmentAcceptedAsync(CancelToken cancelled);

    IRealtimeMultiplayerService* _realtime;
    RoomClient* _client;
    KnownRoom* _room;
    EnterVersion _start;
    bool _isAcceptDue = false;
};

}  // namespace quenrel

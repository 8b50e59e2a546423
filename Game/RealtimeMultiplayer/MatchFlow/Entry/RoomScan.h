// Joins a room of which only the name is known: in the chosen region, or else in one after another.
#pragma once

#include "Engine/Base/Event.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomAnswer.h"

namespace quenrel {

class IAppLifecycleState;
class RegionFinder;

class RoomScan {
public:
    static constexpr size_t MaxRegions = 15;
    static constexpr float SecondsPerRegion = 9;

    RoomScan(IRealtimeMultiplayerService* realtime, RegionFinder* regions, IAppLifecycleState* lifecycle)
        : _realtime(realtime), _regions(regions), _lifecycle(lifecycle) {}

    Event<const std::string&> OnTryingRegion;

    // The first definite answer, or else NotFound; Cancelled when the player has turned to another window. The task
    // itself ends as cancelled when no region can be reached.
    Task<JoinScanOutcome> TryJoinRoomAutoScanAsync(std::string roomName, std::string password, CancelToken ct);

private:
    Task<JoinScanOutcome> AttemptJoinInRegionAsync(std::string region, std::string roomName, std::string password,
                                                   CancelToken ct);

    IRealtimeMultiplayerService* _realtime;
    RegionFinder* _regions;
    IAppLifecycleState* _lifecycle;
};

}  // namespace quenrel

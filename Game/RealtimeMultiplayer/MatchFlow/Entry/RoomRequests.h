// The three ways into a room. Each ends, however the network behaves: in the room, or with words for the player.
#pragma once

#include "Game/Infrastructure/Localization/ILocalizationService.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RegionFinder.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Entry/RoomScan.h"

namespace quenrel {

struct RoomRequest {
    enum class Way { Create, JoinByInvite, JoinByName };

    Way way = Way::Create;
    std::string roomName;
    std::string inviteCode;
    std::string password;  // none for a public room
    std::string drawingId;
    int maxPlayers = 2;
    bool isPublic = false;
    bool forceSameDrawing = false;
};

class RoomRequests {
public:
    static constexpr float SecondsForRegion = 20;  // to get to where a new room shall be
    static constexpr float SecondsForAnswer = 30;  // for a create or an invite join, connecting included

    RoomRequests(IRealtimeMultiplayerService* realtime, RegionFinder* regions, ILocalizationService* localization,
                 IAppLifecycleState* lifecycle);

    Event<const std::string&> OnPhase;  // what it is waiting for, ready to be shown

    // What went wrong, ready to be shown; nothing when the player is in the room, and an empty text when they have
    // turned to another window. It never fails. Once the token is cancelled it tells of no more phases, and its result
    // means nothing.
    Task<std::optional<std::string>> RunAsync(RoomRequest request, CancelToken ct);

private:
    Task<RoomAnswer> CreateAsync(RoomRequest request, CancelToken ct);
    Task<RoomAnswer> JoinByInviteAsync(RoomRequest request, CancelToken ct);
    std::string Explain(const RoomAnswer& answer, RoomRequest::Way way) const;

    IRealtimeMultiplayerService* _realtime;
    RegionFinder* _regions;
    ILocalizationService* _localization;
    RoomScan _scan;
};

}  // namespace quenrel

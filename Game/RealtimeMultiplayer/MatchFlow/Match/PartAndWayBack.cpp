#include "Game/RealtimeMultiplayer/MatchFlow/Match/PartAndWayBack.h"

#include "Engine/Base/Text.h"
#include "Game/DrawingLibrary/Catalogue/DrawingCatalogue.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/RealtimeProtocol.h"
#include "Game/RealtimeMultiplayer/Networking/Rooms/InviteCode.h"

namespace quenrel {

namespace {

MultiplayerLobbyPayload FromSession(const RealtimeLobbyRecoverySession& session) {
    return {
        .EntryPayload = *session.EntryPayload,
        .RegionShort = session.RegionShort,
        .CachedPlayers = session.CachedPlayers,
        .RoomName = IsBlank(session.RoomName) ? TryParseInvite(session.InviteCode).value_or(InviteCode{}).room
                                              : session.RoomName,
        .InviteCode = session.InviteCode,
        .Password = session.Password,
        .DrawingId = session.DrawingId,
        .MaxPlayers = session.MaxPlayers,
        .IsPublic = session.IsPublic,
        .ForceSameDrawing = session.ForceSameDrawing,
    };
}

MultiplayerLobbyPayload FromRoom(const RealtimeMultiplayerPayload& match, const IRealtimeMultiplayerService& realtime) {
    MultiplayerLobbyPayload lobby{.EntryPayload = match.EntryPayload};
    lobby.RoomName = match.RoomName;
    lobby.Password = match.RoomPassword;
    lobby.DrawingId = match.DrawingConfig->drawingId;
    lobby.MaxPlayers = std::max<int>(match.MaxPlayers, 2);
    if (const RealtimeRoom* room = realtime.CurrentRoom()) {
        const Properties& properties = room->CustomProperties;
        lobby.RoomName = room->Name;
        lobby.IsPublic = IsPropertyTrue(properties, RoomKeys::Public);
        lobby.ForceSameDrawing = IsPropertyTrue(properties, RoomKeys::ForceSameDrawing);
        if (room->MaxPlayers >= 2) lobby.MaxPlayers = room->MaxPlayers;
    }
    lobby.InviteCode = realtime.BuildInviteCode(lobby.RoomName, lobby.Password);
    return lobby;
}

}  // namespace

std::optional<int> ResolvePartIndex(const RealtimeMultiplayerPayload& match,
                                    const std::optional<RealtimeLobbyRecoverySession>& session,
                                    IRealtimeMultiplayerService& realtime) {
    if (!match.DrawingConfig) return std::nullopt;
    const int parts = std::max(match.DrawingConfig->totalParts, 1);
    const auto exists = [parts](int part) { return part >= 0 && part < parts; };
    if (session) {
        const int ofEntry = session->EntryPayload ? session->EntryPayload->localPartIndex : -1;
        if (const int kept = ofEntry >= 0 ? ofEntry : session->LocalPartIndex; exists(kept)) return kept;
    }
    if (exists(match.EntryPayload.localPartIndex)) return match.EntryPayload.localPartIndex;
    if (int assigned = -1; realtime.TryResolveAssignedPartIndex(parts, assigned) && exists(assigned)) return assigned;
    const RealtimeRoom* room = realtime.CurrentRoom();
    if (!room) return std::nullopt;
    return std::distance(room->Players.begin(), room->Players.find(realtime.LocalActorNumber())) % parts;
}

MultiplayerLobbyPayload BuildLobbyPayloadForGameplayExit(const RealtimeMultiplayerPayload& match,
                                                         const std::optional<RealtimeLobbyRecoverySession>& session,
                                                         const IRealtimeMultiplayerService& realtime) {
    MultiplayerLobbyPayload lobby =
        session && session->EntryPayload ? FromSession(*session) : FromRoom(match, realtime);
    lobby.EntryPayload.localPartIndex = match.EntryPayload.localPartIndex;
    lobby.IsRecovery = lobby.StayInLobbyIfStarted = true;
    lobby.Ticket = realtime.Ticket();
    if (IsBlank(lobby.RegionShort)) lobby.RegionShort = realtime.CurrentRegionShort();
    if (const RealtimeRoom* room = realtime.CurrentRoom()) {
        lobby.CachedPlayers.clear();
        for (const auto& [actor, player] : room->Players) {
            std::string name;
            realtime.TryGetPlayerName(actor, name);
            lobby.CachedPlayers.push_back({actor, name, actor == realtime.LocalActorNumber()});
        }
    }
    return lobby;
}

}  // namespace quenrel

// What a player needs to get back into a started room, kept while states are left and entered on the way there.
// A game has one of each, and nothing of it is ever written to storage.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "Engine/Async/Task.h"
#include "Game/Multiplayer/Storage/MultiplayerEntryPayload.h"

namespace quenrel {

struct RealtimeLobbyCachedPlayer {
    int ActorNumber = 0;
    std::string NickName;
    bool IsLocal = false;
};

struct RealtimeLobbyRecoverySession {
    std::optional<MultiplayerEntryPayload> EntryPayload;
    std::string RoomName;
    std::string InviteCode;
    std::string Password;
    std::string Ticket;  // leads back into this very room, as the same player
    std::string DrawingId;
    int MaxPlayers = 0;
    bool IsPublic = false;
    bool ForceSameDrawing = false;
    int LocalPartIndex = 0;
    std::string RegionShort;
    std::vector<RealtimeLobbyCachedPlayer> CachedPlayers;  // as they were last seen
    double CreatedRealtime = 0;                            // set by Save
};

class RealtimeLobbyRecoveryCache {
public:
    static constexpr double MaxAgeSeconds = 90;  // as long as an empty room waits

    // One without an entry payload, or with neither room name nor invite code, leaves the kept one as it is.
    void Save(RealtimeLobbyRecoverySession session);
    std::optional<RealtimeLobbyRecoverySession> TryPeek();
    bool HasSession();
    void Clear() { _session.reset(); }

private:
    std::optional<RealtimeLobbyRecoverySession> _session;
};

// Everybody's last known progress, 0..1. A player's own number counts first: two may have the same account.
class RealtimeProgressRecoveryCache {
public:
    // Beside the progress: the ticket of that match, and how to save what was drawn should the player not come back.
    std::string Ticket;
    std::function<Task<>()> SaveUnfinished;  // into the sketchbook; for who is away, or watches the others finish

    void Store(int player, const std::string& playerId, float progress);
    std::optional<float> TryGet(int player, const std::string& playerId) const;
    void GiveUp();  // there is no way back: saves what was drawn, and clears the rest
    void Clear() { *this = {}; }

private:
    std::map<int, float> _progressByNumber;
    std::map<std::string, float> _progressByPlayerId;
};

}  // namespace quenrel

// The lobby's room as this game knows it: what it was told on entering, and what it has seen there since. It outlasts
// the connection, and so it is also the way back.
#pragma once

#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/MultiplayerLobbyPayload.h"
#include "Game/RealtimeMultiplayer/MatchFlow/Lobby/RememberedPlayers.h"

namespace quenrel {

class IDrawingDataService;
class IRealtimeMultiplayerService;

class KnownRoom {
public:
    KnownRoom(IRealtimeMultiplayerService* realtime, IDrawingDataService* drawings,
              RealtimeLobbyRecoveryCache* recoveryCache, RealtimeProgressRecoveryCache* progressCache)
        : _realtime(realtime), _drawings(drawings), _recoveryCache(recoveryCache), _progressCache(progressCache) {}

    struct Seat {
        int player = 0;  // their own number
        int place = 0;   // among the players, from 0
    };

    MultiplayerLobbyPayload Facts;

    // In recovery the saved session fills the payload's gaps. Any other room inherits nothing from an earlier one.
    void Open(MultiplayerLobbyPayload payload);
    void Close();

    bool IsJoined() const;
    bool IsStarted() const;
    // Of that match we know drawing and part. Any member may have written others into the room since.
    bool IsBackInMatch() const;
    int PlayerCount() const;  // 0 while not joined
    std::string Name() const;
    std::string Region() const;  // empty when unknown
    // Which is drawn here. The player may have chosen another, and gets that back on leaving.
    const MultiplayerDrawingConfig* Drawing() const;
    int TotalParts() const;
    const RememberedPlayers::List& Players() const { return _players.All(); }
    // The one for which a part was dealt: the last before the start, even if the connection has broken since.
    Seat SeatAtStart() const { return _seatBeforeStart.value_or(LiveSeat()); }

    void RememberPlayers();
    void ResolveForcedDrawingIfNeeded();
    void NoteLost();
    void NoteRejoined();

    void SaveRecoverySession();
    void ForgetRecovery();                         // the session, and everybody's progress
    void NoteGone() { _progressCache->GiveUp(); }  // no such room is left

private:
    void FillFrom(const RealtimeLobbyRecoverySession& session);
    RememberedPlayers::List LivePlayers() const;
    Seat LiveSeat() const;

    IRealtimeMultiplayerService* _realtime;
    IDrawingDataService* _drawings;
    RealtimeLobbyRecoveryCache* _recoveryCache;
    RealtimeProgressRecoveryCache* _progressCache;
    RememberedPlayers _players;
    std::optional<Seat> _seatBeforeStart;
};

}  // namespace quenrel

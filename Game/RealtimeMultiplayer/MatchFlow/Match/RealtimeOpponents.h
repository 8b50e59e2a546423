// The others in a live match, from its start to the end of its results: one for each seat that somebody has taken. It
// listens to the room by itself and looks after their displays: a player who drops out keeps strokes and progress, and
// has them again after a return; one who finishes comes alive.
#pragma once

#include <deque>
#include <optional>
#include <set>
#include <string>

#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

class RealtimeProgressRecoveryCache;

struct RealtimeOpponent : RemoteInfo {
    int Seat = 0;
    int Player = 0;        // their own number, through all returns
    std::string PlayerId;  // the account's; empty when the player has told none
    std::string Name;      // never empty, also after leaving
    float Progress = 0;
    std::optional<DrawStatsDTO> Stats;  // once finished; never of one who is reported
    bool HasLeft = false;               // and may yet come back
    bool IsReported = false;            // by our player: nothing more is shown or heard of them

    bool IsStillDrawing() const { return !Stats && !HasLeft && !IsReported; }
};

class RealtimeOpponents {
public:
    using MakeDisplay = std::function<RemoteLineVisualizer*()>;  // constructed, not yet initialized

    Event<const RealtimeOpponent&> Changed;  // is new, or any of the above is different
    Event<const RealtimeOpponent&> Left;     // after Changed

    // With everybody who is in the room now, and all that has been drawn there.
    RealtimeOpponents(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& progressMemory,
                      MakeDisplay makeDisplay);
    ~RealtimeOpponents();  // the displays stay in the scene
    RealtimeOpponents(const RealtimeOpponents&) = delete;

    const std::deque<RealtimeOpponent>& All() const { return _all; }  // by slot
    void Report(int player);
    void RemoveDisplays();

private:
    RealtimeOpponent* Find(int player);  // none for who isn't shown, or was followed by another player
    RealtimeOpponent* InSeat(int seat);
    void Add(const RealtimePlayer& player);

    void OnPlayerEntered(const RealtimePlayer& player);
    void OnPlayerLeft(const RealtimePlayer& player);
    void OnRemoteProgress(int player, float progress);
    void OnRemoteDrawStatsReceived(const DrawStatsDTO& stats);
    void OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& drawn);

    IRealtimeMultiplayerService& _realtime;
    RealtimeProgressRecoveryCache& _progressMemory;
    MakeDisplay _makeDisplay;
    std::deque<RealtimeOpponent> _all;
    std::set<int> _reported;  // by their own number
};

}  // namespace quenrel

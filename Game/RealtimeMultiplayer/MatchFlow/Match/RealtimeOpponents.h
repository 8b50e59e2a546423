// The others in a live match, from its start to the end of its results. It listens to the room by itself and looks
// after their displays: a player who drops out keeps slot, strokes and progress, and has them again under a new actor
// number; one who finishes comes alive.
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "Game/RealtimeMultiplayer/MatchFlow/Lines/RemoteLineVisualizer.h"
#include "Game/RealtimeMultiplayer/Networking/Protocol/IRealtimeMultiplayerService.h"

namespace quenrel {

class RealtimeProgressRecoveryCache;

struct RealtimeOpponent : RemoteInfo {
    int ActorNumber = 0;   // the latest
    std::string PlayerId;  // the stable one; empty when the player has told none
    std::string Name;      // never empty, also after leaving
    float Progress = 0;
    std::optional<DrawStatsDTO> Stats;  // once finished, under whichever actor number; never of one who is reported
    bool HasLeft = false;               // and may yet come back
    bool IsReported = false;            // by our player: nothing more is shown or heard of them

    bool IsStillDrawing() const { return !Stats && !HasLeft && !IsReported; }
};

class RealtimeOpponents {
public:
    using MakeDisplay = std::function<RemoteLineVisualizer*()>;  // constructed, not yet initialized

    Event<const RealtimeOpponent&> Changed;  // is new, or any of the above is different
    Event<const RealtimeOpponent&> Left;     // after Changed

    // With everybody who is in the room now, and all that they have drawn. After a rejoin, `previousLocalActorNumber`
    // is the one that our player had before.
    RealtimeOpponents(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& progressMemory,
                      MakeDisplay makeDisplay, int previousLocalActorNumber = 0);
    ~RealtimeOpponents();  // the displays stay in the scene
    RealtimeOpponents(const RealtimeOpponents&) = delete;

    const std::deque<RealtimeOpponent>& All() const { return _all; }         // by slot
    bool IsLocalPlayer(int actorNumber, const std::string& playerId) const;  // also under an earlier number
    void ShowMissingStrokes();  // those that the room has and the displays have not seen
    void KeepFinishedParts();   // at a break, before the room is forgotten
    void Report(int actorNumber);
    void RemoveDisplays();

private:
    RealtimeOpponent* Find(int actorNumber);
    RealtimeOpponent* FindReturning(const std::string& playerId, const std::string& name);
    RealtimeOpponent& Add(int actorNumber, std::string playerId, std::string name);
    RealtimeOpponent* OwnerOf(const FinalStrokeData& stroke);
    std::string PlayerIdOf(int actorNumber) const;

    void OnPlayerEntered(const RealtimePlayer& player);
    void OnPlayerLeft(const RealtimePlayer& player);
    void OnRemoteProgress(int actorNumber, float progress);
    void OnRemoteDrawStatsReceived(const DrawStatsDTO& stats);
    void OnDrawingSnapshotApplied(const RealtimeDrawingSnapshotDto& snapshot);

    IRealtimeMultiplayerService& _realtime;
    RealtimeProgressRecoveryCache& _progressMemory;
    MakeDisplay _makeDisplay;
    int _previousLocalActorNumber;
    std::deque<RealtimeOpponent> _all;
};

}  // namespace quenrel

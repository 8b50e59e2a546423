// Carries the player's own part of a live match over a broken connection: it keeps the room and the progress memory up
// to date, and after a rejoin it brings back strokes, step and progress.
//
// Strokes come back from what this game kept at the break, since the room may have missed the last ones, or have stood
// empty meanwhile; the room is then told what it lacks. Where nothing was kept they come from the room's snapshot.
#pragma once

#include <vector>

#include "Engine/Async/Cancel.h"
#include "Engine/Base/Ref.h"
#include "Game/DrawScripts/Strokes/FinalStrokeData.h"

namespace quenrel {

class GuidedDrawingSession;
class IRealtimeMultiplayerService;
class RealtimeProgressRecoveryCache;

class MatchRecovery {
public:
    MatchRecovery(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& memory,
                  GuidedDrawingSession& session, bool isRejoin);
    ~MatchRecovery();
    MatchRecovery(const MatchRecovery&) = delete;

    // For 6 s at most, and longer only while the room has not missed the old connection.
    Task<> WaitForSnapshotAsync(CancelToken left) const;
    float Resume();         // once the session has begun; gives the progress to show
    void KeepOwnStrokes();  // at a break, before the room is forgotten

private:
    bool IsStillListedAsBefore() const;
    std::vector<FinalStrokeData> OwnStrokesInRoom() const;
    void RestoreFromRoom();
    void Restore(std::vector<FinalStrokeData> strokes);
    void TellRoomWhatItMissed(const std::vector<FinalStrokeData>& own);
    void TakeBackWhatWasUndone();

    float SessionProgress() const;
    float RememberedProgress() const;
    void StoreLocalProgress(float progress);
    void OnDrawingProgressUpdated(float progress);

    IRealtimeMultiplayerService& _realtime;
    RealtimeProgressRecoveryCache& _memory;
    Ref<GuidedDrawingSession> _session;
    bool _holdsAllOwnStrokes;  // the session does: no snapshot has anything to add
    double _progressThrottle = -999;
};

}  // namespace quenrel

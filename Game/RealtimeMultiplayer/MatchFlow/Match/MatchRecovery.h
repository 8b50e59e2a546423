// Carries the player's own part of a live match over a broken connection: it keeps the room and the progress memory up
// to date, and after a rejoin it brings back strokes, step and progress. The strokes are those that this game has kept,
// since nobody else knows what was drawn into the broken connection.
#pragma once

#include "Engine/Async/Cancel.h"
#include "Engine/Async/Task.h"
#include "Engine/Base/Ref.h"

namespace quenrel {

class GuidedDrawingSession;
class IRealtimeMultiplayerService;
class RealtimeProgressRecoveryCache;

class MatchRecovery {
public:
    MatchRecovery(IRealtimeMultiplayerService& realtime, RealtimeProgressRecoveryCache& memory,
                  GuidedDrawingSession& session);
    ~MatchRecovery();
    MatchRecovery(const MatchRecovery&) = delete;

    Task<> WaitForSnapshotAsync(CancelToken left) const;  // of the others' drawing, for 6 s at most
    float Resume();                                       // once the session has begun; gives the progress to show

private:
    void RestoreStrokes();
    float SessionProgress() const;
    float RememberedProgress() const;
    void StoreLocalProgress(float progress);
    void OnDrawingProgressUpdated(float progress);

    IRealtimeMultiplayerService& _realtime;
    RealtimeProgressRecoveryCache& _memory;
    Ref<GuidedDrawingSession> _session;
    double _progressThrottle = -999;
};

}  // namespace quenrel

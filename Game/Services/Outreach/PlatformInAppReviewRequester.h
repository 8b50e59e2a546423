#pragma once

#include "Engine/Async/Routine.h"
#include "Game/Services/Outreach/IInAppReviewService.h"

namespace quenrel {

class IAppLifecycleState;
class IRoutineRunner;
class IStoreReview;

// Runs the store's flow: one at a time, and only while the player is with us.
class PlatformInAppReviewRequester : public IPlatformInAppReviewRequester {
public:
    static constexpr double FocusGraceSeconds = 1.5;

    PlatformInAppReviewRequester(IStoreReview* store, IRoutineRunner* routineRunner, IAppLifecycleState* lifecycle)
        : _store(store), _routineRunner(routineRunner), _lifecycle(lifecycle) {}

    bool IsRequestInFlight() const override { return _inFlight; }
    bool TryRequestReview() override;
    void NotifyFocusChanged();

private:
    Routine RequestReviewFlowSafe();

    IStoreReview* _store;
    IRoutineRunner* _routineRunner;
    IAppLifecycleState* _lifecycle;
    bool _inFlight = false;
    double _lastFocusChange = 0;
};

}  // namespace quenrel

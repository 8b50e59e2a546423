/*
 * Runs the store's two steps, fetching the review info and launching the page, as a routine. A
 * start is refused while another flow runs, while the player is away or just after a change of
 * focus. Failures after the start are only logged, since the caller has long had its answer.
 */
#include "Game/Services/Outreach/PlatformInAppReviewRequester.h"

#include "Engine/Base/Time.h"
#include "Engine/Services/StoreReview.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"

namespace quenrel {

namespace {

void Warn(const std::string& text) { LogWarning("[PlatformInAppReviewRequester] " + text); }

}  // namespace

void PlatformInAppReviewRequester::NotifyFocusChanged() { _lastFocusChange = Time::RealNow(); }

bool PlatformInAppReviewRequester::TryRequestReview() {
    if (!_store->IsAvailable() || _inFlight || !_lifecycle->IsPlayerWithUs()) return false;
    if (Time::RealNow() - _lastFocusChange < FocusGraceSeconds) return false;
    _routineRunner->StartRoutine(RequestReviewFlowSafe());
    return true;
}

Routine PlatformInAppReviewRequester::RequestReviewFlowSafe() {
    // Also when it throws or is stopped.
    struct Flight {
        bool& isOn;
        // The assignment below sets the flag and yields a reference to it, so each way out of the
        // routine clears it here.
        ~Flight() { isOn = false; }
    } const flight{_inFlight = true};

    const Task<std::string> request = _store->RequestFlow();
    co_await request;
    if (request.IsFaulted()) co_return Warn("Request failed: " + Describe(request.Fault()));
    if (request.IsCancelled() || request.Result().empty()) co_return Warn("The review info is missing.");
    // Asked again because the player may have left while the request was waiting.
    if (!_lifecycle->IsPlayerWithUs()) co_return Warn("App unavailable before launch.");
    const Task<> launch = _store->LaunchFlow(request.Result());
    co_await launch;
    if (launch.IsFaulted()) Warn("Launch failed: " + Describe(launch.Fault()));
}

}  // namespace quenrel

#include "Game/Services/Adverts/AppodealAdService.h"

#include "Engine/Platform/Memory.h"
#include "Engine/Services/AdMediation.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/Runtime/IMainThreadDispatcher.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"
#include "Game/Services/Device/Settings.h"

namespace quenrel {

namespace {

// False when it throws. What went wrong isn't logged: it might quote the key.
bool Succeeds(const std::function<void()>& action) {
    try {
        action();
        return true;
    } catch (...) {
        return false;
    }
}

bool SaysYes(const std::function<bool()>& question) {
    bool answer = false;
    return Succeeds([&] { answer = question(); }) && answer;
}

}  // namespace

AppodealAdService::AppodealAdService(IAdMediation* mediation, const Settings* settings,
                                     IMainThreadDispatcher* dispatcher, IAppLifecycleState* lifecycle,
                                     IRoutineRunner* routineRunner, IDeviceMemoryService* memoryService,
                                     IMemory* memory)
    : _mediation(mediation),
      _settings(settings),
      _dispatcher(dispatcher),
      _lifecycle(lifecycle),
      _routineRunner(routineRunner),
      _memoryService(memoryService),
      _memory(memory) {}

void AppodealAdService::Initialize() {
    SafeCallOnMain([this] { InitializeOnMain(); });
}

void AppodealAdService::InitializeOnMain() {
    if (_initCalled || !_lifecycle->IsPlayerWithUs()) return;
    const auto on = [this](Event<>& event, std::function<void()> action) {
        event.Subscribe(this, [this, action] { SafeCallOnMain(action); });
    };
    _mediation->Initialized.Subscribe(this, [this] { _initialized = true; });
    on(_mediation->Shown, [this] { OnShown(); });
    on(_mediation->Closed, [this] { CompleteAttempt(true); });
    on(_mediation->ShowFailed, [this] { CompleteAttempt(false); });
    on(_mediation->Expired, [this] { CompleteAttempt(false); });
    _initCalled = Succeeds([this] { _mediation->Initialize(_settings->advertKey); });
}

void AppodealAdService::Dispose() {
    if (std::exchange(_disposed, true)) return;
    for (Event<>* event : {&_mediation->Initialized, &_mediation->Shown, &_mediation->Closed, &_mediation->ShowFailed,
                           &_mediation->Expired}) {
        event->UnsubscribeAll(this);
    }
    CompleteAttempt(false);
}

// --- one attempt -----------------------------------------------------------------------------------------------------

Task<bool> AppodealAdService::ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) {
    if (!IsReady()) return FromResult(false);
    if (SaysYes([&] { return _memoryService->ShouldSkipInterstitial(slot); })) return FromResult(false);
    CompleteAttempt(false);
    if (!IsCooldownOk(slot)) return FromResult(false);

    const int id = ++_attemptCounter;
    _active = Attempt{.id = id, .slot = slot};
    _active->cancellation = ct.OnCancel([this, id] {
        SafeCallOnMain([this, id] {
            if (IsAttemptStillActive(id)) CompleteAttempt(false);
        });
    });
    SafeCallOnMain([this, id] { _routineRunner->StartRoutine(ShowCo(id)); });
    return _active->result.GetTask();
}

bool AppodealAdService::IsCooldownOk(InterstitialSlot slot) const {
    const auto secondsSince = [](Ticks time) {
        return static_cast<double>(WallClock::LocalNow() - time) / kTicksPerSecond;
    };
    if (secondsSince(_lastAnyShownTime) < GlobalMinGapSeconds) return false;
    return slot == InterstitialSlot::Start ? secondsSince(_lastStartShownTime) >= StartCooldownMinutes * 60
                                           : secondsSince(_lastCompleteShownTime) >= CompleteCooldownMinutes * 60;
}

Routine AppodealAdService::ShowCo(int id) {
    if (!IsAttemptStillActive(id)) co_return;
    if (!_lifecycle->IsPlayerWithUs() || !SaysYes([this] { return _mediation->IsLoaded(); })) {
        co_return CompleteAttempt(false);
    }
    if (SaysYes([this] { return _memoryService->ShouldForceCleanupBeforeInterstitial(_active->slot); })) {
        co_await PrepareMemoryForInterstitialCo();
        if (!IsAttemptStillActive(id)) co_return;
    }
    ArmWatchdog(WatchdogBeforeShownSeconds);
    if (!Succeeds([this] { _mediation->Show(); })) CompleteAttempt(false);
}

Routine AppodealAdService::PrepareMemoryForInterstitialCo() {
    _memory->ReleaseUnused();
    co_await NextFrame{};
    co_await NextFrame{};
}

void AppodealAdService::OnShown() {
    if (!_active) return;
    _active->wasShown = true;
    _lastAnyShownTime = WallClock::LocalNow();
    (_active->slot == InterstitialSlot::Start ? _lastStartShownTime : _lastCompleteShownTime) = _lastAnyShownTime;
    ArmWatchdog(WatchdogAfterShownSeconds);
}

// The caller goes on with the game, so an advert that wasn't closed must not stay over it.
void AppodealAdService::CompleteAttempt(bool wasClosed) {
    if (!_active) return;
    ++_watchdogToken;
    _active->result.TrySetResult(wasClosed && _active->wasShown);
    _active.reset();
    if (!wasClosed) Succeeds([this] { _mediation->Dismiss(); });
}

void AppodealAdService::ArmWatchdog(float seconds) {
    _routineRunner->StartRoutine(WatchdogCo(seconds, ++_watchdogToken));
}

Routine AppodealAdService::WatchdogCo(float seconds, int token) {
    co_await RealSeconds{seconds};
    if (token == _watchdogToken) CompleteAttempt(false);
}

void AppodealAdService::SafeCallOnMain(std::function<void()> action) {
    if (_disposed) return;
    _dispatcher->Enqueue([this, action = std::move(action)] {
        if (!_disposed) Succeeds(action);
    });
}

}  // namespace quenrel

// Decides whether an advert can be shown now, shows it, and sees to it that nobody waits for it for ever.
// Main thread only.
#pragma once

#include <optional>

#include "Engine/Async/Routine.h"
#include "Engine/Base/Time.h"
#include "Game/Services/Adverts/IAdService.h"

namespace quenrel {

class IAdMediation;
class IAppLifecycleState;
class IMainThreadDispatcher;
class IMemory;
class IRoutineRunner;
struct Settings;

class AppodealAdService : public IAdService {
public:
    static constexpr double GlobalMinGapSeconds = 8;
    static constexpr double StartCooldownMinutes = 0.1;
    static constexpr double CompleteCooldownMinutes = 2;
    static constexpr float WatchdogBeforeShownSeconds = 12;
    static constexpr float WatchdogAfterShownSeconds = 45;

    AppodealAdService(IAdMediation* mediation, const Settings* settings, IMainThreadDispatcher* dispatcher,
                      IAppLifecycleState* lifecycle, IRoutineRunner* routineRunner, IDeviceMemoryService* memoryService,
                      IMemory* memory);
    ~AppodealAdService() override { Dispose(); }

    void Initialize() override;
    bool IsReady() const override { return _initCalled && _initialized && !_disposed; }
    // Takes the place of a request that is still open, which ends with false.
    Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) override;
    void Dispose();

private:
    struct Attempt {
        int id;
        InterstitialSlot slot;
        bool wasShown = false;
        CompletionSource<bool> result;
        CancelRegistration cancellation;
    };

    void InitializeOnMain();
    void OnShown();

    bool IsCooldownOk(InterstitialSlot slot) const;
    bool IsAttemptStillActive(int id) const { return _active && _active->id == id; }
    Routine ShowCo(int id);
    Routine PrepareMemoryForInterstitialCo();
    void CompleteAttempt(bool wasClosed);

    void ArmWatchdog(float seconds);
    Routine WatchdogCo(float seconds, int token);
    void SafeCallOnMain(std::function<void()> action);

    IAdMediation* _mediation;
    const Settings* _settings;
    IMainThreadDispatcher* _dispatcher;
    IAppLifecycleState* _lifecycle;
    IRoutineRunner* _routineRunner;
    IDeviceMemoryService* _memoryService;
    IMemory* _memory;

    Ticks _lastAnyShownTime = 0, _lastStartShownTime = 0, _lastCompleteShownTime = 0;  // local time
    bool _initCalled = false, _initialized = false, _disposed = false;
    std::optional<Attempt> _active;
    int _attemptCounter = 0;
    int _watchdogToken = 0;  // only the watchdog that has this one may act
};

}  // namespace quenrel

// Starts what needs the cloud, and tells analytics what the player agreed to. Main thread only.
#pragma once

#include "Engine/Async/Routine.h"
#include "Engine/Base/Event.h"
#include "Game/Services/Adverts/IConsentManagerService.h"

namespace quenrel {

class IAnalyticService;
class IAnalyticsSink;
class IAppLifecycleState;
class IConsentPlatform;
class IDadiZazeFirebaseService;
class IFirebaseMultiplayerService;
class IRemoteConfigService;
class IRoutineRunner;

class ConsentManagerService : public IConsentManagerService {
public:
    enum class ConsentStatus { Unknown, Personalized, NonPersonalized };
    // Analytics takes only the first status of a run, so the platform gets this long to report one.
    static constexpr float ConsentApplyDebounceSeconds = 2;

    ConsentManagerService(IConsentPlatform* platform, IAnalyticsSink* cloud, IAnalyticService* analytics,
                          IRemoteConfigService* remoteConfig, IFirebaseMultiplayerService* multiplayerStore,
                          IDadiZazeFirebaseService* battleStore, IRoutineRunner* routineRunner,
                          IAppLifecycleState* lifecycle);
    ~ConsentManagerService() override { UnsubscribeCmpEvents(); }

    void InitializeCmpLayerIfNeeded() override;
    Task<> InitializeCoreAsync(bool adPersonalizedDefault) override;  // after a failure it may be called again
    void Deinitialize();

    ConsentStatus CurrentConsentStatus() const { return _currentStatus; }
    Event<ConsentStatus> OnConsentUpdated;

private:
    void SubscribeCmpEventsIfNeeded();
    void UnsubscribeCmpEvents();
    void OnConsentInfoUpdateSucceeded();
    bool SetConsentStatus(bool personalized);  // true when it is another one now
    Routine ApplyConsentCo();
    Routine DeferredCloudStartCo();

    IConsentPlatform* _platform;
    IAnalyticsSink* _cloud;
    IAnalyticService* _analytics;
    IRemoteConfigService* _remoteConfig;
    IFirebaseMultiplayerService* _multiplayerStore;
    IDadiZazeFirebaseService* _battleStore;
    IRoutineRunner* _routineRunner;
    IAppLifecycleState* _lifecycle;

    ConsentStatus _currentStatus = ConsentStatus::Unknown;
    bool _isInitialized = false, _coreInitStarted = false, _subscribedToCmpEvents = false, _cmpLayerRequested = false;
    RoutineHandle _apply, _cloudStart;
};

}  // namespace quenrel

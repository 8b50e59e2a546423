#include "Game/App/ConsentManagerService.h"

#include "Engine/Services/AdMediation.h"
#include "Engine/Services/AnalyticsSink.h"
#include "Game/DadiZaze/Battle/IDadiZazeServices.h"
#include "Game/Infrastructure/Runtime/IAppLifecycleState.h"
#include "Game/Infrastructure/Runtime/IRoutineRunner.h"
#include "Game/Multiplayer/Storage/IFirebaseMultiplayerService.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/Services/Outreach/IAnalyticService.h"

namespace quenrel {

namespace {

bool Try(const std::string& doing, const std::function<void()>& action) {
    try {
        action();
        return true;
    } catch (...) {
        LogError(doing + " exception:\n" + Describe());
        return false;
    }
}

}  // namespace

ConsentManagerService::ConsentManagerService(IConsentPlatform* platform, IAnalyticsSink* cloud,
                                             IAnalyticService* analytics, IRemoteConfigService* remoteConfig,
                                             IFirebaseMultiplayerService* multiplayerStore,
                                             IDadiZazeFirebaseService* battleStore, IRoutineRunner* routineRunner,
                                             IAppLifecycleState* lifecycle)
    : _platform(platform),
      _cloud(cloud),
      _analytics(analytics),
      _remoteConfig(remoteConfig),
      _multiplayerStore(multiplayerStore),
      _battleStore(battleStore),
      _routineRunner(routineRunner),
      _lifecycle(lifecycle) {}

Task<> ConsentManagerService::InitializeCoreAsync(bool adPersonalizedDefault) {
    if (std::exchange(_coreInitStarted, true)) co_return;
    try {
        const std::string status = co_await _cloud->CheckDependencies();
        if (status != IAnalyticsSink::kAvailable) {
            LogError("[CMP] Firebase deps missing: " + status);
            _coreInitStarted = false;
            co_return;
        }
        _analytics->Initialize();
        _isInitialized = true;
        SetConsentStatus(adPersonalizedDefault);
        SubscribeCmpEventsIfNeeded();
        _cloudStart = _routineRunner->StartRoutine(DeferredCloudStartCo());
    } catch (...) {
        _isInitialized = _coreInitStarted = false;
        LogError("[CMP] InitializeCoreAsync exception:\n" + Describe());
    }
}

Routine ConsentManagerService::DeferredCloudStartCo() {
    co_await NextFrame{};
    co_await RealSeconds{0.5f};
    Try("[CMP] RemoteConfig", [this] { _remoteConfig->FetchConfigs({}, {}); });
    co_await NextFrame{};
    Try("[CMP] FirebaseMultiplayer Init", [this] { _multiplayerStore->Init(); });
    co_await NextFrame{};
    Try("[CMP] DadiZazeFirebase Init", [this] { _battleStore->Init(); });
}

void ConsentManagerService::Deinitialize() {
    _routineRunner->StopRoutine(_apply);
    _routineRunner->StopRoutine(_cloudStart);
    UnsubscribeCmpEvents();
    _isInitialized = _coreInitStarted = _cmpLayerRequested = false;
}

// --- consent ---------------------------------------------------------------------------------------------------------

void ConsentManagerService::InitializeCmpLayerIfNeeded() {
    _cmpLayerRequested = true;
    SubscribeCmpEventsIfNeeded();
}

// Once the layer is wanted and the core is up, whichever comes last.
void ConsentManagerService::SubscribeCmpEventsIfNeeded() {
    if (_subscribedToCmpEvents || !_cmpLayerRequested || !_isInitialized) return;
    _platform->Updated.Subscribe(this, [this] {
        Try("[ConsentManagerService] OnConsentInfoUpdateSucceeded", [this] { OnConsentInfoUpdateSucceeded(); });
    });
    _platform->UpdateFailed.Subscribe(this, [](const std::string& cause) {
        LogWarning("[ConsentManagerService] OnConsentInfoUpdateFailed: " + (cause.empty() ? "Unknown" : cause));
    });
    _subscribedToCmpEvents = Try("[CMP] SubscribeCmpEventsIfNeeded", [this] { _platform->RequestUpdate(); });
}

void ConsentManagerService::UnsubscribeCmpEvents() {
    _platform->Updated.UnsubscribeAll(this);
    _platform->UpdateFailed.UnsubscribeAll(this);
    _subscribedToCmpEvents = false;
}

void ConsentManagerService::OnConsentInfoUpdateSucceeded() {
    using enum IConsentPlatform::Status;
    const IConsentPlatform::Status status = _platform->GetStatus();
    if (SetConsentStatus(status == NotRequired || status == Obtained)) OnConsentUpdated.Raise(_currentStatus);
}

bool ConsentManagerService::SetConsentStatus(bool personalized) {
    const ConsentStatus status = personalized ? ConsentStatus::Personalized : ConsentStatus::NonPersonalized;
    if (std::exchange(_currentStatus, status) == status) return false;
    _routineRunner->StopRoutine(_apply);
    _apply = _routineRunner->StartRoutine(ApplyConsentCo());
    return true;
}

Routine ConsentManagerService::ApplyConsentCo() {
    co_await RealSeconds{ConsentApplyDebounceSeconds};
    while (!_lifecycle->IsPlayerWithUs()) co_await NextFrame{};  // analytics would drop it
    Try("[ConsentManagerService] SetConsent",
        [this] { _analytics->SetConsent(_currentStatus == ConsentStatus::Personalized); });
}

}  // namespace quenrel

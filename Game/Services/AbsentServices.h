// Stand-ins for what is not built yet: they answer as if there were nothing, at once and without a word.
#pragma once

#include "Game/Services/Adverts/IAdService.h"
#include "Game/Services/Adverts/IConsentManagerService.h"
#include "Game/Services/Device/IHapticsService.h"
#include "Game/Services/Device/IRemoteConfigService.h"
#include "Game/Services/Outreach/IAnalyticService.h"
#include "Game/Services/Outreach/IDeepLinkService.h"
#include "Game/Services/Outreach/IInAppReviewService.h"
#include "Game/Services/Outreach/IPushNotificationService.h"
#include "Game/Services/Outreach/IShareService.h"

namespace quenrel {

class AbsentAdService : public IAdService {
public:
    void Initialize() override {}
    Task<bool> ShowInterstitialAsync(CancelToken, InterstitialSlot) override { return FromResult(false); }
};

class AbsentAdsStartupFlowService : public IAdsStartupFlowService {
public:
    void TryStart() override {}
};

class AbsentDeviceMemoryService : public IDeviceMemoryService {
public:
    bool ShouldSkipInterstitial(InterstitialSlot) const override { return false; }
    bool ShouldForceCleanupBeforeInterstitial(InterstitialSlot) const override { return false; }
};

class AbsentConsentManagerService : public IConsentManagerService {
public:
    void InitializeCmpLayerIfNeeded() override {}
    Task<> InitializeCoreAsync(bool) override { return CompletedTask(); }
};

class AbsentAnalyticService : public IAnalyticService {
public:
    void Initialize() override {}
    void LogDrawingStarted(const std::string&) override {}
    void LogStepCompleted(const std::string&, int) override {}
    void LogDrawingCompleted(const std::string&, double, float) override {}
    void ClickToUnlockGroup(const std::string&) override {}
    void ClickToLockGroup(const std::string&) override {}
    void LogUndo(const std::string&, int) override {}
    void LogSavedDrawingDisplay(const DrawingMetadata*) override {}
    void DadiZazeComplete(bool) override {}
    void LogMultiplayerDrawingStarted(const std::string&) override {}
    void LogUploadPlayerDrawing(const std::string&) override {}
    void LogMultiplayerDrawingCompleted(const std::string&, double, float) override {}
    void LogMultiplayerUndo(const std::string&, int) override {}
    void LogMultiplayerStepCompleted(const std::string&, int) override {}
    void SetConsent(bool) override {}
    void SubmitDrawingReport(const std::string&) override {}
    void TryBeginCountdown(const std::string&) override {}
    void RealTimeGameStarted(const std::string&) override {}
    void RealTimeGameFinished(const std::string&) override {}
    void DadiZazeStarted(const std::string&) override {}
    void ProfileAgeUpdated(int) override {}
};

class AbsentPlatformInAppReviewRequester : public IPlatformInAppReviewRequester {
public:
    bool IsRequestInFlight() const override { return false; }
    bool TryRequestReview() override { return false; }
};

class AbsentInAppReviewService : public IInAppReviewService {
public:
    void NotifyFocusChanged() override {}
    bool HasAttemptedReview() const override { return false; }
    bool TryRequestReview(const ReviewRequestContext&) override { return false; }
};

class AbsentPushNotificationService : public IPushNotificationService {
public:
    void Initialize() override {}
};

class AbsentShareService : public IShareService {
public:
    void ShareGeneratedImage(const std::string&) override {}
    void ShareRoomInvite(const std::string&, const std::string&, const std::string&, const std::string&) override {}
    void ShareText(const std::string&, const std::string&, const std::string&, const std::string&) override {}
};

class AbsentDeepLinkService : public IDeepLinkService {
public:
    std::optional<DeepLinkResult> Consume() override { return {}; }
};

class AbsentRemoteConfigService : public IRemoteConfigService {
public:
    int GetInt(const std::string&, int defaultValue) const override { return defaultValue; }
    float GetFloat(const std::string&, float defaultValue) const override { return defaultValue; }
    std::string GetString(const std::string&, const std::string& defaultValue) const override { return defaultValue; }
    void FetchConfigs(std::function<void()> onComplete, std::function<void(const std::string&)>) override {
        if (onComplete) onComplete();
    }
};

class AbsentHapticsService : public IHapticsService {
public:
    bool Enabled() const override { return false; }
    void SetEnabled(bool) override {}
    void Play(HapticType) override {}
    void Vibrate() override {}
};

}  // namespace quenrel

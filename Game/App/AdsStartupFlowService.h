#pragma once

#include "Game/Services/Adverts/IAdService.h"

namespace quenrel {

class IConsentManagerService;
class IProgressService;

// First the consent, then the adverts.
class AdsStartupFlowService : public IAdsStartupFlowService {
public:
    static constexpr const char* IosAdsPrePromptShownKey = "ios_ads_pre_prompt_shown";

    AdsStartupFlowService(IConsentManagerService* consentService, IAdService* adService, IProgressService* progress)
        : _consentService(consentService), _adService(adService), _progress(progress) {}

    void TryStart() override;

    // For a platform that wants AdsConsentEntryDialog before its own question; a desktop doesn't.
    bool IsPrePromptDue() const;
    void OnPrePromptConfirmed() { Start(); }

private:
    void Start();

    IConsentManagerService* _consentService;
    IAdService* _adService;
    IProgressService* _progress;
    bool _started = false;
};

}  // namespace quenrel

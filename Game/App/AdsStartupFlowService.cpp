/*
 * Starts the adverts after the consent layer. TryStart lets its first call through to Start, where
 * a failure of either step is caught by itself, so the adverts are still initialized when the
 * consent layer throws.
 */
#include "Game/App/AdsStartupFlowService.h"

#include "Engine/Data/Preferences.h"
#include "Game/Achievement/Progress/IProgressService.h"
#include "Game/Services/Adverts/IConsentManagerService.h"

namespace quenrel {

void AdsStartupFlowService::TryStart() {
    if (!std::exchange(_started, true)) Start();
}

bool AdsStartupFlowService::IsPrePromptDue() const {
    // A player is new while all three counts are zero; one finished drawing already ends it.
    const bool isNew = _progress->GetCompletedDrawingsCount() <= 0 && _progress->GetExperience() <= 0 &&
                       _progress->GetArtBattlePlayed() <= 0;
    return isNew && Preferences::GetInt(IosAdsPrePromptShownKey) != 1;
}

void AdsStartupFlowService::Start() {
    try {
        _consentService->InitializeCmpLayerIfNeeded();
    } catch (...) {
        LogException("[AdsStartupFlowService] InitializeCmpLayerIfNeeded failed");
    }
    try {
        _adService->Initialize();
    } catch (...) {
        LogException("[AdsStartupFlowService] AdService.Initialize failed");
    }
}

}  // namespace quenrel

#pragma once

#include "Engine/Async/Cancel.h"

namespace quenrel {

enum class InterstitialSlot { Start, Complete };

class IAdService {
public:
    virtual ~IAdService() = default;
    virtual void Initialize() = 0;
    virtual bool IsReady() const = 0;  // never where there are no adverts
    // True once an advert was shown and closed; false when there is none to show, or too soon after the last one.
    virtual Task<bool> ShowInterstitialAsync(CancelToken ct, InterstitialSlot slot) = 0;
};

class IAdsStartupFlowService {
public:
    virtual ~IAdsStartupFlowService() = default;
    virtual void TryStart() = 0;  // once; later calls do nothing
};

class IDeviceMemoryService {
public:
    virtual ~IDeviceMemoryService() = default;
    virtual bool ShouldSkipInterstitial(InterstitialSlot slot) const = 0;
    virtual bool ShouldForceCleanupBeforeInterstitial(InterstitialSlot slot) const = 0;
};

}  // namespace quenrel

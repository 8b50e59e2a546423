/*
 * Interface for setting up consent: a plain call for the layer, an awaited one for the core.
 */
#pragma once

#include "Engine/Async/Task.h"

namespace quenrel {

class IConsentManagerService {
public:
    virtual ~IConsentManagerService() = default;
    virtual void InitializeCmpLayerIfNeeded() = 0;
    virtual Task<> InitializeCoreAsync(bool adPersonalizedDefault) = 0;
};

}  // namespace quenrel

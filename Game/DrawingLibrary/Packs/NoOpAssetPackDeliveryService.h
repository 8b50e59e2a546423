#pragma once

#include "Game/DrawingLibrary/Packs/IAssetPackDeliveryService.h"

namespace quenrel {

// For builds in which nothing is delivered by a store.
class NoOpAssetPackDeliveryService : public IAssetPackDeliveryService {
public:
    Task<AssetPackAvailabilityStatus> GetStatusAsync(DrawingContentRef, CancelToken ct) override {
        return FromResult(ct.IsCancelled() ? AssetPackAvailabilityStatus::Unavailable
                                           : AssetPackAvailabilityStatus::NotRequired);
    }
    Task<bool> EnsureAvailableAsync(DrawingContentRef, CancelToken ct) override {
        return FromResult(!ct.IsCancelled());
    }
};

}  // namespace quenrel

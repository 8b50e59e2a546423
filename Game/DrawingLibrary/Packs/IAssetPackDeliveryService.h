#pragma once

#include "Engine/Async/Cancel.h"
#include "Game/DrawingLibrary/Packs/DrawingContentRef.h"

namespace quenrel {

enum class AssetPackAvailabilityStatus {
    NotRequired,
    Available,
    NotDownloaded,
    Downloading,
    RequiresUserAction,
    Unavailable,
};

class IAssetPackDeliveryService {
public:
    virtual ~IAssetPackDeliveryService() = default;
    virtual Task<AssetPackAvailabilityStatus> GetStatusAsync(DrawingContentRef contentRef, CancelToken ct) = 0;
    // True when the drawing can be opened now, after a download if there has to be one.
    virtual Task<bool> EnsureAvailableAsync(DrawingContentRef contentRef, CancelToken ct) = 0;
};

}  // namespace quenrel

#pragma once

#include <optional>

#include "Engine/Services/AssetPackStore.h"
#include "Game/DrawingLibrary/Packs/IAssetPackDeliveryService.h"

namespace quenrel {

// Has the app store deliver the pack that a drawing is in, and watches until it is there. Packs may take as long as
// they need; whoever doesn't want to wait any more cancels, which ends the download too.
class AndroidAssetPackDeliveryService : public IAssetPackDeliveryService {
public:
    explicit AndroidAssetPackDeliveryService(IAssetPackStore* store) : _store(store) {}
    Task<AssetPackAvailabilityStatus> GetStatusAsync(DrawingContentRef contentRef, CancelToken ct) override;
    Task<bool> EnsureAvailableAsync(DrawingContentRef contentRef, CancelToken ct) override;

private:
    Task<std::optional<AssetPackState>> GetStateAsync(std::string pack, CancelToken ct);
    Task<AssetPackAvailabilityStatus> WaitForStatusAsync(std::string pack, CancelToken ct);
    Task<bool> DeliverAsync(std::string pack, CancelToken ct);
    Task<bool> AskForMobileDataAsync(std::string pack, CancelToken ct);
    bool StartDownload(const std::string& pack, Task<>& download);

    IAssetPackStore* _store;
};

}  // namespace quenrel

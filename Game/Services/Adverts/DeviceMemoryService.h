#pragma once

#include "Game/Services/Adverts/IAdService.h"

namespace quenrel {

class IMemory;

// An advert must not cost the player a drawing: short of memory, the one before it is left out, and room is made for
// the one after it.
class DeviceMemoryService : public IDeviceMemoryService {
public:
    static constexpr int HardMinAvailableMemoryMb = 150;
    static constexpr float ThresholdSafetyMultiplier = 1.15f;

    explicit DeviceMemoryService(IMemory* memory) : _memory(memory) {}

    bool ShouldSkipInterstitial(InterstitialSlot slot) const override;
    bool ShouldForceCleanupBeforeInterstitial(InterstitialSlot slot) const override;

private:
    IMemory* _memory;
};

}  // namespace quenrel

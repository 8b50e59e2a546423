/*
 * Judges by the device's memory whether to skip the Start advert and whether to clean up before
 * the Complete one. Each answer rests on a fresh reading in whole megabytes and one shared
 * shortage test with its own limits. A failed reading gives an empty snapshot, for which both
 * answers are false.
 */
#include "Game/Services/Adverts/DeviceMemoryService.h"

#include "Engine/Platform/Memory.h"
#include "Game/Services/Device/DevicePerformanceManager.h"

namespace quenrel {

namespace {

struct MemorySnapshot {
    bool IsValid = false;
    int64_t AvailableMb = 0, ThresholdMb = 0;  // 0: not reported
    bool IsLowMemory = false;

    bool IsShort(int leastMb, float thresholdMultiplier) const {
        if (IsLowMemory) return true;
        if (AvailableMb <= 0) return false;
        // A threshold of 200 times 1.35 is about 270, so 260 available is short even though it is
        // over 220. An unreported threshold gives 0 and leaves the decision to leastMb.
        const double nearThreshold = static_cast<float>(ThresholdMb) * thresholdMultiplier;
        return AvailableMb < leastMb || static_cast<double>(AvailableMb) <= nearThreshold;
    }
};

MemorySnapshot GetMemorySnapshot(const IMemory& memory) {
    const std::optional<MemoryState> state = memory.Read();
    if (!state) return {};
    const auto megabytes = [](int64_t bytes) { return bytes < 1 ? 0 : bytes >> 20; };
    return {true, megabytes(state->availableBytes), megabytes(state->thresholdBytes), state->isLow};
}

}  // namespace

bool DeviceMemoryService::ShouldSkipInterstitial(InterstitialSlot slot) const {
    return slot == InterstitialSlot::Start &&
           GetMemorySnapshot(*_memory).IsShort(HardMinAvailableMemoryMb, ThresholdSafetyMultiplier);
}

bool DeviceMemoryService::ShouldForceCleanupBeforeInterstitial(InterstitialSlot slot) const {
    if (slot != InterstitialSlot::Complete) return false;
    const MemorySnapshot memory = GetMemorySnapshot(*_memory);
    const bool isWeak = DevicePerformanceManager::ActiveLevel() == PerformanceLevel::Low;
    // Without IsValid, a failed reading with its 0 available would count as under 300 on a weak
    // device.
    return memory.IsValid && (memory.IsShort(220, 1.35f) || (isWeak && memory.AvailableMb < 300));
}

}  // namespace quenrel

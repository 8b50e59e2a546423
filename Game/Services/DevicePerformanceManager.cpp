/*
 * Sorts the device into one of four levels and keeps the drawing limits and frame rate that go
 * with it. The state is built on first use, which also sets the frame rate. Later changes go
 * through one path that applies the level, tells the subscribers and then logs. A forced level
 * holds through Reinitialize until it is cleared.
 */
#include "Game/Services/DevicePerformanceManager.h"

#include <fmt/format.h>

#include <array>

#include "Engine/Platform/FrameLoop.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

// Indexed by the level's number, as are the names below: both must keep the order of
// PerformanceLevel and grow with it.
constexpr std::array<DevicePerformanceManager::Profile, 4> kProfiles = {{
    {4, 500, 2.0f, 4, 0.04f, 30},
    {8, 750, 1.3f, 3, 0.025f, 45},
    {16, 1000, 1.0f, 2, 0.02f, 60},
    {16, 1400, 0.95f, 1, 0.012f, 60},
}};
constexpr std::array<const char*, 4> kNames = {"Low", "Medium", "High", "Ultra"};

PerformanceLevel LevelOfThisDevice() {
    const int memory = SystemInfo::MemoryMegabytes();
    const int video = SystemInfo::VideoMemoryMegabytes();
    const int cores = SystemInfo::Cores();
    // Zero or less means unknown and does not count against the device.
    const auto isWithin = [](int value, int limit) { return value > 0 && value <= limit; };

    // The weakest part decides: 12000 MB of memory with 4 cores is still Low.
    if (isWithin(memory, 2499) || isWithin(cores, 4) || isWithin(video, 768)) return PerformanceLevel::Low;
    if (isWithin(memory, 4499) || isWithin(cores, 6) || isWithin(video, 1280)) return PerformanceLevel::Medium;
    // Memory is compared directly here, so an unknown 0 stops at High and never reaches Ultra.
    // Seven cores are the only count left to catch, as 1 to 6 have returned above.
    if (memory < 10000 || isWithin(video, 2047) || cores == 7) return PerformanceLevel::High;
    return PerformanceLevel::Ultra;
}

struct Current {
    PerformanceLevel level;
    bool forced = false;
    Event<PerformanceLevel> changed;

    // Applies the level without raising the event, as nobody can have subscribed yet.
    Current() { Apply(LevelOfThisDevice()); }
    void Apply(PerformanceLevel wanted) {
        // A number outside the enum would index past the tables, so it becomes Medium: a forced 9
        // gives 750 points and 45 frames.
        const bool known = wanted >= PerformanceLevel::Low && wanted <= PerformanceLevel::Ultra;
        level = known ? wanted : PerformanceLevel::Medium;
        FrameLoop::SetTargetFrameRate(kProfiles[static_cast<int>(level)].TargetFrameRate);
    }
    void Change(PerformanceLevel wanted, const char* what) {
        Apply(wanted);
        // Raised after Apply, so a handler that reads Active() sees the new profile. It is raised
        // even when the level stays the same.
        changed.Raise(level);
        LogInfo(fmt::format("[DevicePerformanceManager] {}: {}", what, kNames[static_cast<int>(level)]));
    }
};

Current& Get() {
    static Current current;
    return current;
}

}  // namespace

const DevicePerformanceManager::Profile& DevicePerformanceManager::Active() {
    return kProfiles[static_cast<int>(Get().level)];
}

PerformanceLevel DevicePerformanceManager::ActiveLevel() { return Get().level; }
Event<PerformanceLevel>& DevicePerformanceManager::ProfileChanged() { return Get().changed; }
bool DevicePerformanceManager::IsForcedForTesting() { return Get().forced; }

void DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel level) {
    Get().forced = true;
    Get().Change(level, "Forced profile");
}

void DevicePerformanceManager::ClearForcedTestingProfile() {
    Get().forced = false;
    Get().Change(LevelOfThisDevice(), "Auto profile restored");
}

void DevicePerformanceManager::Reinitialize() {
    // Applies the forced level again rather than judging the device, which also sets the frame
    // rate anew.
    if (Get().forced) {
        Get().Change(Get().level, "Reinitialized forced profile");
    } else {
        Get().Change(LevelOfThisDevice(), "Reinitialized auto profile");
    }
}

}  // namespace quenrel

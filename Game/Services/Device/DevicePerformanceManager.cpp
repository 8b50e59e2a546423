/*
 * Keeps one performance level for the whole process and looks up the drawing budgets that belong
 * to it. The level is found from the hardware when first asked for, and can be forced or found
 * again later. Every change goes through Apply, which stores the level, sets the frame rate and
 * then tells the listeners.
 */
#include "Game/Services/Device/DevicePerformanceManager.h"

#include <fmt/format.h>

#include "Engine/Base/Log.h"
#include "Engine/Platform/FrameLoop.h"
#include "Engine/Platform/System.h"

namespace quenrel {

namespace {

struct Profile {
    const char* name;
    int maxSubdiv;
    int maxPointsPerStroke;
    float stepMultiplier;
    int updateEveryNPoints;
    float maxUpdateDelay;
    int targetFrameRate;
};
// The level's number is the index into this table, so the rows must stay in the order of
// PerformanceLevel.
constexpr Profile kProfiles[] = {
    {"Low", 4, 500, 2.0f, 4, 0.04f, 30},
    {"Medium", 8, 750, 1.3f, 3, 0.025f, 45},
    {"High", 16, 1000, 1.0f, 2, 0.02f, 60},
    {"Ultra", 16, 1400, 0.95f, 1, 0.012f, 60},
};

struct State {
    PerformanceLevel level = PerformanceLevel::Medium;
    bool isForced = false;
    bool isKnown = false;
    Event<PerformanceLevel> changed;
};
// Built on the first call, so it is ready even for code that runs while other statics are being
// set up.
State& RawState() {
    static State state;
    return state;
}

void Apply(PerformanceLevel level) {
    const int index = static_cast<int>(level);
    // A number outside the table, as a cast can produce, becomes Medium instead of reading past
    // the end.
    const bool exists = index >= 0 && index < static_cast<int>(std::size(kProfiles));
    RawState().level = exists ? level : PerformanceLevel::Medium;
    RawState().isKnown = true;  // before anyone is told: they ask for it
    FrameLoop::SetTargetFrameRate(kProfiles[static_cast<int>(RawState().level)].targetFrameRate);
    // Raised even when the level is the same as before, so listeners can't take it for a
    // difference.
    RawState().changed.Raise(RawState().level);
}

PerformanceLevel AutoLevel() {
    return DevicePerformanceManager::ResolveAutoLevel(SystemInfo::MemoryMegabytes(), SystemInfo::Cores(),
                                                      SystemInfo::VideoMemoryMegabytes());
}

const Profile& Current() { return kProfiles[static_cast<int>(DevicePerformanceManager::ActiveLevel())]; }

void Say(std::string_view what) { LogInfo(fmt::format("[DevicePerformanceManager] {}: {}", what, Current().name)); }

}  // namespace

PerformanceLevel DevicePerformanceManager::ActiveLevel() {
    // The first question of a run thus also sets the frame rate and raises ProfileChanged.
    if (!RawState().isKnown) Apply(AutoLevel());
    return RawState().level;
}

int DevicePerformanceManager::MaxSubdiv() { return Current().maxSubdiv; }
int DevicePerformanceManager::MaxPointsPerStroke() { return Current().maxPointsPerStroke; }
float DevicePerformanceManager::StepMultiplier() { return Current().stepMultiplier; }
int DevicePerformanceManager::UpdateEveryNPoints() { return Current().updateEveryNPoints; }
float DevicePerformanceManager::MaxUpdateDelay() { return Current().maxUpdateDelay; }
// Doesn't settle the level, so whoever subscribes before the first question hears of that one too.
Event<PerformanceLevel>& DevicePerformanceManager::ProfileChanged() { return RawState().changed; }
bool DevicePerformanceManager::IsForcedForTesting() { return RawState().isForced; }

void DevicePerformanceManager::ForceLevelForTesting(PerformanceLevel level) {
    RawState().isForced = true;
    Apply(level);
    Say("Forced profile");
}

void DevicePerformanceManager::ClearForcedTestingProfile() {
    RawState().isForced = false;
    Apply(AutoLevel());
    Say("Auto profile restored");
}

void DevicePerformanceManager::Reinitialize() {
    const bool isForced = RawState().isForced;
    // A forced level is applied again as it is; otherwise the hardware is asked anew.
    Apply(isForced ? RawState().level : AutoLevel());
    Say(isForced ? "Reinitialized forced profile" : "Reinitialized auto profile");
}

PerformanceLevel DevicePerformanceManager::ResolveAutoLevel(int memory, int cores, int videoMemory) {
    // What a device doesn't tell never pulls it down.
    const auto upTo = [](int value, int limit) { return value >= 1 && value <= limit; };
    // The weakest value decides: 8000 MB of memory and 8 cores with 1000 MB of video memory get
    // past this line but end as Medium on the next.
    if (upTo(memory, 2499) || upTo(cores, 4) || upTo(videoMemory, 768)) return PerformanceLevel::Low;
    if (upTo(memory, 4499) || upTo(cores, 6) || upTo(videoMemory, 1280)) return PerformanceLevel::Medium;
    // Memory is compared directly here, so Ultra takes a reported 10000 or more, while unknown
    // cores or video memory don't stand in its way.
    if (memory < 10000 || upTo(videoMemory, 2047) || upTo(cores, 7)) return PerformanceLevel::High;
    return PerformanceLevel::Ultra;
}

}  // namespace quenrel
